/*
 * Hands faulty motions and names to MotionLibrary, Species and Bestiary and compares the problems
 * they report, most of them word for word. None of these faults throws: each is gathered as a
 * problem with what was expected, and the rest stays usable. Motion files are given as pairs of
 * name and text, so a case shows its whole input.
 */
namespace Cowbell.Tests;

public sealed class MotionFileTests
{
    /// <summary>
    /// The line in a message is that of the faulty value: in the third case 0.2 stands on the third
    /// line, so it says Bow.json:3.
    /// </summary>
    [Theory]
    [InlineData("""{ "tracks": {} }""", "Bow.json:1: expected a \"duration\" in seconds, found none")]
    [InlineData("""{ "duration": 1, "tracks": { "elbow": [[0.1, 5]] } }""", "Bow.json:1: expected a track named after a bone, foot or root, found \"elbow\"")]
    [InlineData("{ \"duration\": 1,\n \"tracks\": { \"torso\": [[0.5, 5],\n [0.2, 9]] } }", "Bow.json:3: expected a time after 0.5, found 0.2")]
    [InlineData("""{ "duration": 1, "tracks": { "torso": [[0.5, "5"]] } }""", "Bow.json:1: expected a number, or text like \"+5\" counted from the stance, found \"5\"")]
    [InlineData("""{ "duration": 1, "show": { "eye": [[0.5, "wide"]] } }""", "Bow.json:1: expected one of open, angry, shut, hurt, found \"wide\"")]
    [InlineData("""{ "duration": 1, "next": "Jig" }""", "Bow.json:1: expected \"next\" to name a motion, found \"Jig\"")]
    public void A_broken_motion_is_named_with_its_line_and_the_others_play(string text, string problem)
    {
        // Nod is sound and comes after the broken Bow, so it shows that reading goes on.
        var library = new MotionLibrary([("Bow.json", text), ("Nod.json", """{ "duration": 1, "tracks": { "head": [[0.5, 9]] } }""")]);
        Assert.Equal(problem, Assert.Single(library.Problems).ToString());
        Assert.Contains("Nod", library.Names);
    }

    [Fact]
    public void A_way_of_his_own_needs_a_motion()
    {
        var library = new MotionLibrary([("stances.json", """{ "stances": { "common": {} }, "characters": { "Calf": { "motions": { "Gaurd": { "head": [[0.1, 5]] } } } } }""")]);
        Assert.Equal("stances.json:1: expected \"Calf\" to change a motion that there is, found \"Gaurd\"", Assert.Single(library.Problems).ToString());
    }

    [Fact]
    public void An_angle_written_past_a_half_turn_is_reported()
    {
        var doubts = new List<MotionProblem>();
        // From -196 to 191 is 387° in 0.08 seconds, about 4838° a second. Written as -169, the
        // same angle, it would be 27° and about 338° a second.
        _ = new Species(Bestiary.Default["Dog"].Anatomy, new MotionLibrary([("Spin.json", """{ "duration": 1, "tracks": { "weapon": [[0.1, -196], [0.18, 191]] } }""")]), doubts.Add);
        Assert.Equal("Spin.json:1: expected weapon to turn at most 3000° a second, found 4838", Assert.Single(doubts).ToString());
    }

    [Fact]
    public void Who_is_missing_is_replaced_by_the_ghost()
    {
        // A bestiary of its own, because the failed lookup leaves a problem behind and
        // Bestiary.Default is expected elsewhere to have none.
        var book = new Bestiary(ContentFolder.Baked);
        // The lookup is what records the problem, so it has to come before the next line.
        Assert.Equal("GhostDonkey", book["Unicorn"].Name);
        Assert.Contains("Unicorn", Assert.Single(book.Problems).Expected, StringComparison.Ordinal);
    }
}
