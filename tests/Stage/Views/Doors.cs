// Two classes of one name, as two folders of a game have them.
namespace Cowbell.Tests.Street
{
    public sealed class Door : Component;
}

namespace Cowbell.Tests.Stable
{
    public sealed class Door : Component;
}
