// The painter: what books may say, what is painted again, and what never is.
#include <gmock/gmock.h>

#include <fstream>

#include "Forms.h"
#include "Painter.h"
#include "Render.h"
#include "engine/TemporaryFolder.h"

namespace fs = std::filesystem;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

class PaintTest : public testing::Test {
protected:
    PaintTest() {
        write("art/palette", "ink #5a3722\nred #ff0000\nblue #0000ff\n");
        write("art/looks/flat.svg",
              "<?with w=10 h=10 colour=red?><rect width=\"${w}\" height=\"${h}\" fill=\"${colour}\"/>");
        write("art/looks/word.svg", "<?let w = measure(text, 20)?><?let h = 20?>${caption(text, w / 2, 10, 20)}");
    }
    void write(const fs::path& file, const std::string& text) const {
        fs::create_directories((root / file).parent_path());
        std::ofstream(root / file) << text;
    }
    PaintResult run(const std::string& book) const {
        write("art/UI/Shop.art", book);
        return paint({root / "art", root / "res", root / "out", {}, {}, cache, density});
    }
    std::pair<int, int> size(const std::string& file) const {
        const Surface picture(cairo_image_surface_create_from_png((root / "out/UI/Shop" / file).c_str()));
        return {cairo_image_surface_get_width(picture.get()), cairo_image_surface_get_height(picture.get())};
    }

private:
    engine::TemporaryFolder folder;

protected:
    const fs::path root = folder.path;
    fs::path cache;
    int density = 1;
};

}  // namespace

TEST_F(PaintTest, OneBadLineIsNamedAndStopsNoOther) {
    const std::pair<const char*, const char*> cases[] = {
        {"a.gif 8x8 flat", "must end in"},
        {"../../a.png 8x8 flat", "leaves the book's folder"},
        {"a.png 9999x8 flat", "1 to 4096"},
        {"a.png 8x8", "look is missing"},
        {"a.png 8x8 marble", "no look \"marble\""},
        {"a.png 8x8 flat purple", "\"purple\" is no colour"},
        {"a.png 8x8 flat shine=2", "no option \"shine\""},
        {"a.png 8x8 flat \"open", "not closed"},
        {"good.png 8x8 flat", "in line 2 already"},
    };
    for (const auto& [line, reason] : cases) {
        const PaintResult result = run(std::string("# shop\ngood.png 8x8 flat\n") + line + "\nlast.png 8x8 flat");
        ASSERT_EQ(result.errors.size(), 1u) << line;
        EXPECT_EQ(result.errors[0].line, 3) << line;
        EXPECT_THAT(result.errors[0].reason, HasSubstr(reason));
        EXPECT_THAT(result.pictures, ElementsAre("UI/Shop/good.png", "UI/Shop/last.png"));
    }
}

TEST_F(PaintTest, HeadingsAndListsStandForManyLines) {
    const PaintResult result =
        run("30x20 flat blue:\n"
            "  deep/{01..02}.png\n"
            "  {a,b}$1.png 5x6 {red,blue} {,lit}\n"
            "x.png word \"wide wide\"\n"
            "y.png word \"w\"\n");
    EXPECT_TRUE(result.errors.empty());
    EXPECT_THAT(result.pictures, ElementsAre("UI/Shop/deep/01.png", "UI/Shop/deep/02.png", "UI/Shop/aa.png",
                                             "UI/Shop/bb.png", "UI/Shop/x.png", "UI/Shop/y.png"));
    EXPECT_EQ(size("deep/01.png"), std::pair(30, 20));
    EXPECT_EQ(size("aa.png"), std::pair(5, 6));
    EXPECT_GT(size("x.png").first, 3 * size("y.png").first);
}

TEST_F(PaintTest, SmallKoreanWordsArePaintedToBeReadUnlessTheyAreSigns) {
    write("art/looks/word.svg", "<?with w=99 h=30 size=20 bold?>${caption(text, 50, 15, size, ink)}");
    run("words.png word \"새 요리\"\nwords_bold.png word \"새 요리\" bold\n"
        "amount.png word \"3일\"\namount_bold.png word \"3일\" bold\n"
        "large.png word \"요리\" size=40\nlarge_bold.png word \"요리\" size=40 bold\n");
    const auto looksBold = [&](const std::string& name) {
        const fs::path folder = root / "out/UI/Shop";
        return readFile(folder / (name + ".png")) == readFile(folder / (name + "_bold.png"));
    };
    EXPECT_FALSE(looksBold("words"));
    EXPECT_TRUE(looksBold("amount"));
    EXPECT_TRUE(looksBold("large"));
}

TEST(Forms, CurvesKeepTheirCornersAndLimbsTheirLength) {
    EXPECT_EQ(curveOf(twinOf("!1 0, 0 4", 2)), "M3 0 L1 0 Q0 4 2 4 Q4 4 3 0 L3 0 z");
    EXPECT_EQ(placeAlong("0 0 5, 0 40 3", .25), "translate(0 10 ) rotate(90)");
    // A sleeve over the first half: round at the shoulder, and as wide as the arm and its growth where it is cut.
    EXPECT_THAT(limbOf("0 0 6, 40 0 2", {.to = .5, .grow = 1}),
                testing::AllOf(HasSubstr(" -7 0 "), HasSubstr(" 20 -5 "), HasSubstr(" 20 5 ")));
    EXPECT_THROW(limbOf("0 0 6, 40 0", {}), PaintError);
    EXPECT_THROW(curveOf("1 2"), PaintError);
}

TEST_F(PaintTest, OnlyWhatChangedIsPaintedAgain) {
    const std::string book = "one.png 8x8 flat red\ntwo.png 8x8 flat blue\n";
    EXPECT_EQ(run(book).painted, 2);
    EXPECT_EQ(run("# a remark\n" + book).painted, 0);

    write("art/palette", "ink #5a3722\nred #ee0000\nblue #0000ff\n");
    EXPECT_EQ(run(book).painted, 1);
    fs::remove(root / "out/UI/Shop/two.png");
    EXPECT_EQ(run(book).painted, 1);

    run("one.png 8x8 flat red\n");
    EXPECT_FALSE(fs::exists(root / "out/UI/Shop/two.png")) << "no book names it any more";
}

TEST_F(PaintTest, ACacheSparesAnotherCheckoutThePainting) {
    cache = root / "cache";
    run("one.png 8x8 flat red\n");
    write(fs::directory_iterator(cache)->path() / "one.png", "as kept");
    fs::remove_all(root / "out");
    run("one.png 8x8 flat red\n");
    EXPECT_EQ(readFile(root / "out/UI/Shop/one.png"), "as kept");
    run("one.png 9x8 flat red\n");
    EXPECT_EQ(size("one.png"), std::pair(9, 8));
}

TEST_F(PaintTest, SmallPicturesAreDenseAndSaySo) {
    density = 2;
    run("small.png 30x20 flat\nlarge.png 1560x900 flat\n");
    EXPECT_EQ(size("small.png"), std::pair(60, 40));
    EXPECT_THAT(readFile(root / "out/UI/Shop/small.png"), HasSubstr(std::string("pHYs\0\0\0\2\0\0\0\2\0", 13)));
    EXPECT_EQ(size("large.png"), std::pair(1560, 900));
}

TEST_F(PaintTest, AFigureBringsItsSheetAtlasAndModel) {
    write("art/looks/doll.svg",
          "<?with w=40 h=w part=''?><?if !part?><desc>2 body hat\n{\"rig\": \"doll.rig\"}</desc><?end?>"
          "<?if part == 'body'?><rect x=\"15\" y=\"20\" width=\"10\" height=\"8\" fill=\"${red}\"/><?end?>");
    EXPECT_TRUE(run("dolls/Ann.ExportJson doll\n").errors.empty());
    EXPECT_EQ(readFile(root / "out/UI/Shop/dolls/Ann.ExportJson"), "{\"rig\": \"doll.rig\"}");
    // Cut out with a clear border; the bone's point is the middle of what was drawn. The empty hat is left out.
    EXPECT_EQ(readFile(root / "out/UI/Shop/dolls/Ann.atlas"), "sheet Ann.png 2\nbody 0 0 12 10 6 1\n");
    EXPECT_EQ(size("dolls/Ann.png"), std::pair(12, 10));
    EXPECT_EQ(run("dolls/Ann.ExportJson doll\n").kept, 1);
    run("");
    EXPECT_TRUE(fs::is_empty(root / "out/UI/Shop/dolls"));
}
