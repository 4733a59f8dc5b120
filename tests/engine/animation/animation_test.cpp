#include <gtest/gtest.h>

#include "engine/Log.h"
#include "engine/TemporaryFolder.h"
#include "engine/animation/Armature.h"
#include "engine/animation/Skeleton.h"
#include "engine/files/Files.h"
#include "engine/scene/Loop.h"
#include "engine/ui/Layout.h"

namespace engine {
namespace {

constexpr double frame = 1.0 / 60;

// One bone that climbs 60 units a second, so that its height tells the time.
constexpr const char* rig = R"({
    "bones": [{"name": "hand", "in": "body", "copies": {"count": 3, "delay": 0.1}}, {"name": "body", "x": 10}],
    "views": {"front": ["body", "hand"]},
    "first": "normal",
    "movements": {
        "normal": {"time": 0.5, "loop": true, "body.y": [[0, 0], [0.5, 30, "line"]]},
        "wave": {"time": 0.2, "hand.turn": [0, 90]},
        "bow": {"like": "wave", "time": 0.1}
    }})";

struct AnimationTest : testing::Test {
    AnimationTest() {
        files.setWritablePath(folder.path);
        files.setSearchPaths({folder.path});
        files.write("dog.json", rig);
        files.write("dog.atlas", "sheet none.png 2\nbody 0 0 40 60 20 60\n");
        files.write("TX/cat.ExportJson", R"({"rig": "dog.json", "atlas": "dog.atlas"})");
        files.write("TX/broken.ExportJson", R"({"rig": "dog.json", "atlas": "nowhere.atlas"})");
        loop.enterScene(scene);
        logged.lines.clear();
    }
    ~AnimationTest() override {
        armatures.removeFile("TX/cat.ExportJson");
        armatures.removeFile("TX/broken.ExportJson");
        files = before;
    }
    Ref<Skeleton> dog() {
        auto made = Skeleton::load("dog.json", "dog.atlas");
        logged.lines.clear();  // drops the complaint that the sheet is missing
        made->whenEnded([this](const std::string& name) { said += name + ";"; });
        scene->addChild(made);
        return made;
    }
    Ref<Armature> cat() {
        armatures.addFile("TX/cat.ExportJson");
        auto made = armatures.create("cat");
        scene->addChild(made);
        return made;
    }

    const Files before = files;
    engine::TemporaryFolder folder;
    LogCapture logged;
    Loop loop;
    Ref<Node> scene = make<Node>();
    std::string said;
};

TEST_F(AnimationTest, SkeletonsPlayWhatWaitsAfterEachPass) {
    const auto figure = dog();
    figure->queue("wave");
    EXPECT_EQ(figure->currentAnimation(), "wave");  // an empty track starts at once
    figure->queue("gone");                          // skipped
    figure->queue("normal", true);
    figure->queue("bow");
    EXPECT_EQ(logged.lines.size(), 1u);

    figure->setVisible(false);  // time runs on
    loop.advance(0.25);
    EXPECT_EQ(figure->currentAnimation(), "normal");
    loop.advance(0.4);
    EXPECT_EQ(figure->currentAnimation(), "normal");  // the loop first finishes its pass
    loop.advance(0.1);
    EXPECT_EQ(figure->currentAnimation(), "bow");
    loop.advance(1);
    EXPECT_EQ(said, "wave;bow;");
    EXPECT_EQ(figure->currentAnimation(), "bow");  // its last pose stays

    figure->queue("wave");
    figure->set("normal");  // cuts the wave off without a report
    loop.advance(0.3);
    figure->clear();
    loop.advance(1);
    EXPECT_EQ(said, "wave;bow;");
}

TEST_F(AnimationTest, AReportMaySwitchOrRemoveTheSkeleton) {
    auto figure = dog();
    figure->whenEnded([&](const std::string& name) {
        said += name + ";";
        if (name == "wave") return figure->set("bow");
        figure->whenEnded(nullptr);
        figure->removeFromParent();
        figure = nullptr;
    });
    figure->set("wave");
    figure->queue("normal", true);  // dropped, as the callback asks for another one
    loop.advance(1);
    EXPECT_EQ(said, "wave;bow;");
}

TEST_F(AnimationTest, ASkeletonsBoxIsThatOfItsFirstPose) {
    const auto figure = dog();
    EXPECT_EQ(figure->boundingBox(), (Rect{0, 0, 20, 30}));
    figure->setPosition(100, 0);
    figure->setScale(-2, 2);
    figure->set("normal", true);
    loop.advance(0.3);
    EXPECT_EQ(figure->boundingBox(), (Rect{60, 0, 40, 60}));
}

TEST_F(AnimationTest, ArmaturesReportEveryPass) {
    const auto figure = cat();
    int passes = 0;
    figure->whenPassed([&](const std::string&) { ++passes; });
    figure->play("normal");  // loops, as the file says
    loop.advance(1.6);
    EXPECT_EQ(passes, 3);
    figure->play("normal", Armature::Run::Once);
    loop.advance(2);
    EXPECT_EQ(passes, 4);
    EXPECT_FALSE(figure->isPlaying());

    // A long frame holds several passes. Once the handler has removed the armature, no more of them are reported.
    figure->play(1, Armature::Run::Looping);
    loop.step(frame);
    figure->whenPassed([&](const std::string& movement) {
        said += movement + ";";
        if (said.size() > 5) figure->removeFromParent();
    });
    loop.step(0.9);
    loop.advance(1);
    EXPECT_EQ(said, "bow;bow;");
    EXPECT_FALSE(figure->play("dance"));
    EXPECT_EQ(figure->currentMovement(), "bow");
}

TEST_F(AnimationTest, AMovementPassesIntoTheNextEvenUnseen) {
    files.write("dog.json", std::string(rig).insert(1, R"("blend": 0.1,)"));
    const auto figure = cat();
    for (const char* movement : {"normal", "wave", "bow"}) {
        EXPECT_TRUE(figure->play(movement));  // before it has ever been drawn
        loop.step(frame);
    }
    EXPECT_EQ(figure->currentMovement(), "bow");
}

TEST_F(AnimationTest, TheRegistryIsWrappedAndClearedOverRunningArmatures) {
    const auto original = armatures.addFile;
    armatures.addFile = [&](const std::string& file) {
        said += file + ";";
        return original(file);
    };
    const auto figure = cat();
    armatures.addFile = original;
    EXPECT_EQ(said, "TX/cat.ExportJson;");

    armatures.removeFile("TX/cat.ExportJson");
    EXPECT_FALSE(armatures.create("cat"));
    EXPECT_TRUE(figure->play("wave"));
    loop.advance(0.1);

    logged.lines.clear();
    EXPECT_FALSE(armatures.addFile("TX/broken.ExportJson"));
    EXPECT_FALSE(armatures.create("broken"));
    EXPECT_EQ(logged.lines.size(), 1u);
}

TEST_F(AnimationTest, LayoutsHoldArmatures) {
    files.write("layouts/Glow.xml", R"(<Node name="Scene">
        <Armature name="ArmatureNode_1" src="TX/cat.ExportJson" at="5 5"/>
        <Armature name="ArmatureNode_2" src="TX/cat.ExportJson" play="wave" run="still"/>
        <Armature name="ArmatureNode_3" src="TX/missing.ExportJson" play="wave"/>
    </Node>)");
    files.addSearchPathInFront(folder.path + "layouts");
    const auto root = layouts.build("Glow").root;
    scene->addChild(root);
    const auto part = [&](const char* name) { return dynamic_cast<Armature*>(root->descendant(name)); };
    ASSERT_TRUE(part("ArmatureNode_1") && part("ArmatureNode_2") && part("ArmatureNode_3"));
    EXPECT_EQ(part("cat"), part("ArmatureNode_1"));
    EXPECT_TRUE(part("ArmatureNode_1")->isPlaying());
    EXPECT_FALSE(part("ArmatureNode_2")->isPlaying());
    EXPECT_EQ(part("ArmatureNode_2")->currentMovement(), "wave");

    // Code that waits for an effect goes on even if the effect's file is missing.
    part("ArmatureNode_3")->whenPassed([&](const std::string& movement) { said = movement; });
    part("ArmatureNode_3")->play("shine", Armature::Run::Once);
    loop.step(frame);
    EXPECT_EQ(said, "shine");
    layouts.forget();
}

TEST_F(AnimationTest, BrokenRigsSayWhatIsWrong) {
    const std::pair<const char*, const char*> cases[] = {
        {"{", "is no JSON"},
        {R"({"bones": [{"name": "a", "in": "b"}, {"name": "b", "in": "a"}]})", "hangs on itself"},
        {R"({"bones": [{"name": "a"}], "views": {"v": ["p@b"]}})", "hangs on no bone"},
        {R"({"bones": [{"name": "a"}], "views": {"v": ["a"]}, "movements": {"m": {"like": "m"}}})", "is like itself"},
        {R"({"bones": [{"name": "a"}], "views": {"v": ["a"]}, "movements": {"m": {"b.x": 1}}})", "no such bone"},
        {R"({"bones": [{"name": "a"}], "views": {"v": ["a"]}, "movements": {"m": {"a.size": 1}}})", "\"size\""},
    };
    for (const auto& [text, reason] : cases) {
        files.write("bad.json", text);
        logged.lines.clear();
        EXPECT_FALSE(Skeleton::load("bad.json", "dog.atlas"));
        ASSERT_EQ(logged.lines.size(), 1u) << text;
        EXPECT_NE(logged.lines[0].find(reason), std::string::npos) << logged.lines[0];
    }
}

}  // namespace
}  // namespace engine
