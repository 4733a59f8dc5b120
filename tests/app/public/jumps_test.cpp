// Screens lead to each other by number (FastSkipHelper). In the whole game, each jump must open its real screen with
// its music, and leave the way back open.
#include "Played.h"
#include "app/EscapeKey.h"
#include "app/public/FastSkipHelper.h"
#include "app/public/QvSound.h"
#include "engine/audio/Audio.h"
#include "engine/scene/Loop.h"
#include "server/save.pb.h"

using testing::EndsWith;
using testing::HasSubstr;

namespace {

using Jump = FastSkipHelperModule;

struct Jumping : Played {
    Jumping() : Played({.player = [](save::Player& player) { player.mutable_restaurant()->set_level(8); }}) {}

    static std::string classesOnScene() {
        std::string names;
        for (const auto& child : engine::Loop::current()->scene()->children()) {
            const engine::Node& node = *child;
            names += typeid(node).name();
        }
        return names;
    }
};

TEST_F(Jumping, EachArrivesAndReturns) {
    const auto& music = QvSound->music;
    const struct {
        int id, target;
        const char* screen;
        std::string_view music;
    } jumps[] = {
        {Jump::UI_ID_Menu, 0, "MenuSceneLayer", music.main_name},
        {Jump::UI_ID_GoldHand, 0, "PetSummonLayer", music.bgm_summon},
        {Jump::UI_ID_PET_BAG, 0, "PetSceneLayer", music.main_name},
        {Jump::UI_ID_CHAPTER, 0, "Decorating", music.bgm_furniture},
        {Jump::UI_ID_MANAGEMENT_Menu, 0, "PetManageLayer", music.main_name},
        {Jump::UI_ID_MANAG, 0, "ChapterLayer", music.main_name},
        {Jump::UI_ID_LEAGUE, 0, "LeagueLayer", music.bgm_theme_league},
        {Jump::UI_ID_AD, 0, "AdLayer", music.main_name},
        {Jump::UI_ID_Menu_Produce, 20002, "MenuProduceLayer", music.bgm_cook},
        {Jump::UI_ID_LiBao_KJ, 0, "PresentSceneLayer", music.main_name},
        {Jump::UI_ID_PET_DETAIL, 6001, "PetDetailLayer", music.bgm_pet},
        {Jump::UI_ID_Decorate, 0, "Decorating", music.bgm_furniture},
    };
    for (const auto& jump : jumps) {
        SCOPED_TRACE(jump.id);
        FastSkipHelper->skipView(jump.id, jump.target);
        pass(2);
        ASSERT_THAT(classesOnScene(), HasSubstr(jump.screen));
        EXPECT_THAT(engine::audio.playingMusic(), EndsWith(std::string(jump.music)));

        pressEscape();
        pass(1);
        if (shows("Button_YES")) tap("Button_YES");
        ASSERT_TRUE(playUntil([this] { return canTap("Button_mail"); })) << seen();
        EXPECT_THAT(engine::audio.playingMusic(), EndsWith(std::string(music.main_name)));
    }
}

}  // namespace
