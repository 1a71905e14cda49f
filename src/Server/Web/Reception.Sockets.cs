/*
 * Keeps a player's socket from its opening to its end. Listen claims a place among all sockets,
 * the first Serve accepts the socket and enters it with the listeners, and the second reads one
 * message at a time, has Answer put it to Ask, and sends the reply through the Listener. News from
 * elsewhere goes through that same Listener, which keeps sends from overlapping. However the
 * reading ends, the listener is taken out again.
 */
using System.Net.WebSockets;
using System.Text;
using Cowbell.Server.Calls;
using Microsoft.AspNetCore.Http;

namespace Cowbell.Server.Web;

/// <summary>Calls over the socket: the next one is read when the last one is answered. That keeps their order and holds back whoever floods.</summary>
internal sealed partial class Reception
{
    /// <summary>
    /// Throws on broken bytes instead of replacing them, so that Answer can refuse the frame.
    /// </summary>
    private static readonly UTF8Encoding _utf8 = new(encoderShouldEmitUTF8Identifier: false, throwOnInvalidBytes: true);

    private readonly CancellationTokenSource _closing = new();
    private readonly CancellationToken _stopping;

    private async Task Listen(HttpContext context, SessionToken session)
    {
        if (!context.WebSockets.IsWebSocketRequest) throw Refusal.Field("Upgrade", "websocket", null);
        // The place is held until Serve has ended, and false means only that there was none.
        if (!await _limits.ServeSocket(() => Serve(context, session))) throw new Refusal(Limits.Full);
    }

    private async Task Serve(HttpContext context, SessionToken session)
    {
        using var socket = await context.WebSockets.AcceptWebSocketAsync();
        // A request without HTTPS counts as coming from the server's own machine. Abort is what
        // the listener calls when too many steps wait.
        var listener = new Listener(socket, context.Abort, !context.Request.IsHttps, _stopping);
        // A player's ninth socket is closed here, before the try, since it was never entered and
        // has nothing to undo.
        if (!_listeners.Add(session.UserId, listener))
        {
            await socket.CloseAsync(WebSocketCloseStatus.PolicyViolation, "Too many connections", _stopping);
            return;
        }
        try
        {
            await Serve(socket, listener, session);
        }
        catch (Exception error) when (error is WebSocketException or OperationCanceledException)
        {
            // Gone without a word, or the server stops: the game connects anew.
        }
        finally
        {
            _listeners.Remove(session.UserId, listener);
            _rooms.Lose(session.UserId, listener);
        }
    }

    private async Task Serve(WebSocket socket, Listener listener, SessionToken session)
    {
        // One buffer serves all messages. That works because the next is read only after the last
        // has been answered.
        var buffer = new byte[LongestRequest];
        while (true)
        {
            var length = 0;
            ValueWebSocketReceiveResult part;
            do
            {
                // Full, and the message goes on. One of exactly LongestRequest bytes that ends
                // with its last part has left the loop already.
                if (length == buffer.Length)
                {
                    await socket.CloseOutputAsync(WebSocketCloseStatus.MessageTooBig, $"At most {LongestRequest} bytes", _stopping);
                    return;
                }
                part = await socket.ReceiveAsync(buffer.AsMemory(length), _stopping);
                length += part.Count;
            }
            while (!part.EndOfMessage);

            if (part.MessageType == WebSocketMessageType.Close)
            {
                await socket.CloseOutputAsync(WebSocketCloseStatus.NormalClosure, null, _stopping);
                return;
            }
            if (part.MessageType == WebSocketMessageType.Binary)
            {
                await socket.CloseOutputAsync(WebSocketCloseStatus.InvalidMessageType, "Expected text", _stopping);
                return;
            }
            // Too many calls are delayed, not refused, and meanwhile nothing more is read from
            // this socket.
            await _limits.WaitToCall(session.UserId, _stopping);
            var reply = await Answer(session, listener, buffer.AsMemory(0, length));
            await listener.Answer(Encoding.UTF8.GetBytes(Call.Text(reply)));
        }
    }

    private async Task<SocketReply> Answer(SessionToken session, Listener listener, ReadOnlyMemory<byte> frame)
    {
        try
        {
            var call = Call.Parse<SocketCall>(_utf8.GetString(frame.Span));
            return new SocketReply(call.Id, (await Ask(session, call.Call, call.Body, listener)).Text);
        }
        catch (Exception error) when (error is Refusal or DecoderFallbackException)
        {
            // The call's own id is out of reach here, so the reply bears 0. The socket stays open
            // for the next call.
            return new SocketReply(0, CallDesk.Refuse((error as Refusal ?? Refusal.Field("frame", "a call", null)).Error).Text);
        }
    }
}
