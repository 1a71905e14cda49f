namespace Cowbell.Rules.Core;

/// <summary>Where faults of a running game are reported, for its makers to learn of them.</summary>
public interface IErrorReports
{
    void SendError(string identifier, string message);
}
