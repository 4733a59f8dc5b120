#include "app/IconPath.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "app/Edition.h"
#include "app/Language.h"
#include "app/QVutil.h"
#include "engine/Log.h"
#include "engine/TemporaryFolder.h"
#include "engine/animation/Armature.h"
#include "engine/animation/Skeleton.h"
#include "engine/files/Files.h"
#include "engine/scene/Loop.h"

using namespace engine;
using testing::ElementsAre;

namespace {

// A folder with only those files that a test puts there.
struct IconPathTest : testing::Test {
    IconPathTest() {
        files = Files(folder.path, folder.path);
        files.write("res/data/language.json",
                    R"({"petui": {"skillCircle": [{"icon_id": "a"}, {}, {}, {"icon_id": "d"}]}})");
        Language.load();
        QVutil.load();
        IconPath.load();
        log.lines.clear();
    }
    ~IconPathTest() override {
        IconPath.unload();
        QVutil.unload();
        Language.unload();
        files = Files();
        QV_COUNTRY = Country::Korea;
    }
    void figure(const std::string& path, const std::string& first, const std::string& movements) {
        files.write(path, R"({"bones": [{"name": "body"}], "views": {"front": ["body"]}, "first": ")" + first +
                              R"(", "movements": {)" + movements + "}}");
        files.write(path.substr(0, path.rfind('.')) + ".atlas", "sheet none.png 2\nbody 0 0 40 60 20 60\n");
    }

    TemporaryFolder folder;
    LogCapture log;
    Loop loop;
};

TEST_F(IconPathTest, WhatNoTableKnowsGetsTheNearestPictureOrNone) {
    const auto& icons = *IconPath;
    for (const char* picture : {"UI/furnitureUI/furniture_diwen05.png", "UI/Icon/skill/d.png", "UI/Icon/pet/600101.png",
                                "UI/japanUI/helperBG/pet_3.png", "UI/activityUI/chapterPoster/12.png"})
        files.write(picture, "picture");
    EXPECT_EQ(icons.getQualityImage(7), "UI/furnitureUI/furniture_diwen05.png");
    EXPECT_EQ(icons.skillCircle(9), "UI/Icon/skill/d.png");
    EXPECT_EQ(icons.getSumnmonBg(3), "UI/recruitmentUI/recruitmentUI_1.png");
    EXPECT_EQ(icons.getHelpPageImg(1, 3), "UI/japanUI/helperBG/pet_3.png");
    EXPECT_EQ(icons.getHelpPageImg(1, 4), "");
    EXPECT_EQ(icons.headIcon(5, 600101), "UI/Icon/pet/600101.png");
    EXPECT_EQ(icons.headIcon(6, 600101), "");
    EXPECT_EQ(icons.getMenuScoreImage(0), "");
    EXPECT_EQ(icons.Menu_Panzi(7), "");
    EXPECT_EQ(icons.leagueHobby(4), "UI/managementUI/word/GLword_xian1.png");
    EXPECT_EQ(icons.activityAssignChapterBgImg("12"), "UI/activityUI/chapterPoster/12.png");
    EXPECT_EQ(icons.activityAssignChapterBgImg("../chapterPoster/12"), "");
    QV_COUNTRY = Country::Japan;
    EXPECT_EQ(icons.activityAssignChapterBgImg("12"), "");
}

TEST_F(IconPathTest, WhatIsMissingIsReplacedAndSaidOnce) {
    figure("res/battle/csr/CSR_6001/CSR_6001.ExportJson", "stand01", R"("stand01": {"time": 1}, "eat01": {"time": 1})");
    for (int frame = 0; frame < 3; ++frame) {
        const auto guest = IconPath->loadCsrModle(5009);
        EXPECT_EQ(guest->animationName(), "CSR_6001");
        IconPath->checkAction(*guest, "dance", "guest");
        EXPECT_EQ(guest->currentMovement(), "stand01");
        IconPath->checkAction(*guest, "eat01", "guest");
        EXPECT_EQ(guest->currentMovement(), "eat01");
        EXPECT_TRUE(IconPath->loadPetModle(1));
        EXPECT_TRUE(IconPath->loadPetBigModle(1));
        EXPECT_FALSE(IconPath->otherArmatureModle("../battle/csr/CSR_6001/CSR_6001"));
        EXPECT_FALSE(IconPath->loadShowLayerTx(7));
        EXPECT_FALSE(IconPath->loadPinZhiShowTx(9, 2));
        EXPECT_EQ(IconPath->getPropIcon(1), "");
    }
    EXPECT_THAT(log.lines, testing::IsSupersetOf({"特效：.ExportJson没有", "特效：TX_summon_UR2.ExportJson没有",
                                                  "动画:guest没有动作:dance", "missing picture UI/Icon/prop/1.png"}));
    std::set<std::string> once(log.lines.begin(), log.lines.end());
    EXPECT_EQ(once.size(), log.lines.size()) << testing::PrintToString(log.lines);
}

TEST_F(IconPathTest, APortraitActsAndComesBackToItsIdleLoop) {
    std::string movements;
    for (const std::string state : {"normal", "happy", "angry"})
        for (const std::string part : {"_start", "", "_end"})
            movements += (movements.empty() ? "\"" : ", \"") + state + part + R"(": {"time": 1})";
    figure("res/battle/lihui/SP_6001/SP_6001.json", "normal", movements);
    const auto portrait = IconPath->loadPetBigModle(6001);
    const auto acts = [&](int seconds) {
        std::vector<std::string> seen;
        for (int tick = 0; tick < seconds * 64; ++tick) {
            if (tick % 64 == 32) seen.push_back(portrait->currentAnimation());
            portrait->animate(1.0 / 64);
        }
        return seen;
    };
    auto scene = make<Node>();
    loop.enterScene(scene);
    scene->addChild(portrait);

    IconPath->changeAction(*portrait);
    EXPECT_THAT(acts(5), ElementsAre("normal_start", "normal", "normal_start", "normal", "normal"));
    IconPath->changeAction(*portrait, "happy");
    EXPECT_THAT(acts(5), ElementsAre("happy_start", "happy", "normal_start", "normal", "normal"));
    IconPath->changeAction(*portrait, "angry", true);
    EXPECT_THAT(acts(5), ElementsAre("happy_end", "angry_start", "angry", "angry", "angry"));
}

}  // namespace
