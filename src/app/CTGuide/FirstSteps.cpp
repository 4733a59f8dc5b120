// The tutorial at restaurant level 1: staff, menu, the first mission, a dish of the player's own, and its price.
#include "app/CTGuide/CTGuide.h"
#include "app/CTGuide/GuideFilms.h"
#include "app/DataCenter/MenuData.h"
#include "app/DataCenter/MissionData.h"
#include "app/DataCenter/PetManagerData.h"
#include "app/DataCenter/RoleData.h"
#include "app/Edition.h"
#include "app/MainUI/MainScene.h"
#include "app/Menu/MenuLayer.h"
#include "app/Menu/MenuProduceLayer.h"
#include "app/Menu/MenuProduceSaveLayer.h"
#include "app/Menu/MenuProduceSetLayer.h"
#include "app/Menu/MenuSceneLayer.h"
#include "app/Menu/QualityPicker.h"
#include "app/Mission/MissionLayer.h"
#include "app/PetManage/EmployeeCell.h"
#include "app/PetManage/FoodMenuCell.h"
#include "app/PetManage/PetChooseLayer.h"
#include "app/PetManage/PetManageLayer.h"
#include "app/net/NetEngine.h"
#include "app/public/Requests.h"
#include "app/public/story/StoryNode.h"
#include "menu.pb.h"
#include "pet.pb.h"

using namespace engine;

namespace {

constexpr int storyZ = 1000;
constexpr int seasonings[] = {850011, 850021, 850041, 850071};
constexpr double cookingTime = 8, revealTime = 30;  // seconds at the very most

// Returns a target for a part of the first dish's row on the menu.
GuideTarget onMenuRow(const Registered<PetManageLayer>& window, Node& (FoodMenuCell::*part)() const) {
    return targetOf([&window, part]() -> Node* {
        const FoodMenuCell* row = window ? window->CheckGuideForMenu(taught::firstDish) : nullptr;
        return row ? &(row->*part)() : nullptr;
    });
}

}  // namespace

// ---- staff and menu ----

void CTGuide::staffingStep(int step) {
    const auto inWindow = targetOf([this, step] { return management ? management->CheckGuide(step) : nullptr; });
    switch (step) {
        case 1:
            if (StoryNode->last_story_id) return;
            if (!edition().staffGreetsOwner || !StoryNode->showStory(1001, checkpoint(2), storyZ)) checkpoint(2)();
            return;
        case 2:
            if (home->getManageBtnPos()) home->ManageBtnTouchFunc();  // so that the player learns to bring the row out
            return stage.talk(10, to(3));
        case 3:
        case 4:
            return leadIntoRow("Button_operate", [this] { home->OpenPetManage(); }, to(5));
        case 5:
        case 7:
        case 9:
            return lead(inWindow, [=, this] { management->employeeRow((step - 3) / 2)->openChoosePetLayer(); },
                        to(step + 1), {.delay = step == 5 ? 0.3 : 0.5});
        case 6:
        case 8:
        case 10:
            return appoint((step - 4) / 2);
        case 11:
            return stage.talk(20, to(12));
        case 12:
            return openMenuTab(to(13));
        case 13:
        case 15: {
            const int menu_id = step == 13 ? taught::firstDish : taught::secondDish;
            return lead(inWindow, [=, this] { management->menuRow((step - 11) / 2)->openMenuLayer(menu_id); },
                        to(step + 1), {.delay = 0.3});
        }
        case 14:
            return putOnMenu(taught::firstDish, 1, 15);
        case 16:
            return putOnMenu(taught::secondDish, 1, 17);
        case 17:
            return stage.note(30, onMenuRow(management, &FoodMenuCell::GuideGetTxt), [this] {
                if (management) management->CloseLayer();
                checkpoint(30)();
            });
    }
}

void CTGuide::openMenuTab(Then next) {
    lead(management["CheckBox_menu"], [this] { management->SetLeftGroupSelect(ManageTab::menu); }, next,
         {.delay = 0.3});
}

void CTGuide::appoint(int place) {
    const int next = value() + 1;
    const auto send = [this, place, next] {
        report(next);
        requests::setPet(taught::pets[place - 1], RoleData->player_info.player_id, place);
        petPicker->removeFromParent();
    };
    lead(targetOf([this, place] { return petPicker ? petPicker->CheckGuide(place) : nullptr; }), send, to(next),
         {.caption = 10 + place, .delay = 0.3});
}

// Puts the dish on the menu at the price that its grade suggests. Not all guests can pay that price: a later step
// lowers it.
void CTGuide::putOnMenu(int menu_id, int gird_id, int next) {
    const auto send = [=, this] {
        report(next);
        const int grade = MenuData->getMenuScorePassScore(menu_id, MenuData->findFood(menu_id, gird_id)->score);
        wire::CAddMainMenu request;
        request.mutable_main_menu()->set_menu_id(menu_id);
        request.mutable_main_menu()->set_gird_id(gird_id);
        request.mutable_main_menu()->set_sale_gold(MenuData->getMenuPrice(menu_id, grade));
        NetEngine->sendMessage(request);
        dishPicker->removeFromParent();
    };
    lead(targetOf([=, this] { return dishPicker ? dishPicker->checkGuide(menu_id, gird_id) : nullptr; }), send,
         to(next), {.delay = 0.3});
}

// ---- the first mission, and a new dish ----

GuideTarget CTGuide::missionBox() {
    return [this] {
        const auto box = home["mainMission"]();
        return box ? box : home["Button_mission"]();
    };
}

void CTGuide::developmentStep(int step) {
    const auto claim = [] {
        requests::claimMission(MISSION_TYPE_MAIN, taught::mission);
        report(value() = 32);
    };
    const auto claimButton = [this] {
        const LayoutMap row = missions ? missions->CheckGuide(taught::mission) : LayoutMap();
        return row.find("Button_get");
    };
    // The client may have quit between an action and its checkpoint.
    if (const auto* first = MissionData->getOneMissionData(taught::mission); step == 30 && (!first || first->is_get()))
        return checkpoint(32)();
    if (step == 32 && MenuData->findFood(taught::firstDish, taught::developedSlot)) return checkpoint(55)();

    switch (step) {
        case 30:
            return lead(missionBox(), [this] { home->TouchOpenMission(); }, to(31), {.caption = 31});
        case 31:
            return lead(targetOf(claimButton), claim,
                        [this] { lead(missions["Button_guanbi"], [this] { missions->onClose(); }, to(32)); });
        case 32:
        case 33:
            return leadIntoRow("Button_menu", [this] { home->TouchOpenMenu(taught::firstDish); }, to(34), 32);
        case 34:
            return lead(targetOf([this] { return book ? book->CheckGuide().find("Button_produce") : nullptr; }),
                        [this] { book->TouchOpenProduce(taught::firstDish); }, to(35),
                        {.caption = 3232, .delay = 0.5, .typed = false});
        case 35:
            return stage.note(33, kitchen["ScrollView_cailiao"], to(37), 0.2);
        case 37:
        case 39:
        case 41:
        case 43:
            return season(seasonings[(step - 37) / 2], 34 + (step - 37) / 2);
        case 38:
        case 40:
        case 42:
        case 44: {
            const auto inPopup = [this](const char* name) {
                const Node* popup = kitchen ? kitchen->relishPicker() : nullptr;
                return popup ? popup->descendant(name) : nullptr;
            };
            press(inPopup("Text_1"));
            return lead(
                targetOf([inPopup] { return inPopup("Button_YES"); }), [inPopup] { press(inPopup("Button_YES")); },
                to(step + 1));
        }
        case 45:
            return leadToButton(kitchen, "Button_sure", to(46));
        case 46:
            // Waits until the pot has boiled and the dish is shown.
            if (const auto isShown = [this] { return result && result->isRevealed(); }; !isShown())
                return stage.wait(isShown, to(46), result ? revealTime : cookingTime);
            return leadToButton(result, "Button_save", to(48), {.caption = 38, .inSight = result["Image_menu"]});
        case 48:
            return saveDish();
    }
}

void CTGuide::season(int material_id, int caption) {
    const auto box = [this, material_id]() -> Node* {
        const int index = kitchen ? kitchen->setGuideCell(material_id) : 0;
        return index ? kitchen->getGuidezuoliaoCell(index).find("CheckBox_cailiao1") : nullptr;
    };
    lead(targetOf(box), [this, material_id] { kitchen->setGuideSelect(kitchen->setGuideCell(material_id)); },
         to(value() + 1), {.caption = caption});
}

void CTGuide::saveDish() {
    const auto save = [this] {
        slots->CheckGuideSaveMenu();
        report(55);
    };
    const auto leave = [this] {
        kitchen->CloseLayer();
        if (book) book->slideOut();
    };
    lead(targetOf([this] { return slots ? slots->CheckGuide().find("Image_bg") : nullptr; }), save, [this, leave] {
        lead(kitchen["Button_guanbi"], leave, [this] { stage.wait([this] { return !book; }, to(55), 3); },
             {.delay = 0.4});
    });
}

// ---- the new dish on the menu, and its price ----

void CTGuide::priceStep(int step) {
    const auto row = [this] { return management->CheckGuideForMenu(taught::firstDish); };
    switch (step) {
        case 55:
        case 56:
            return leadIntoRow("Button_operate", [this] { home->OpenPetManage(); }, to(57), 39);
        case 57:
            return openMenuTab(to(58));
        case 58:
            return lead(onMenuRow(management, &FoodMenuCell::GuideChangeBtn),
                        [row] { row()->openMenuLayer(taught::firstDish); }, to(59), {.delay = 0.1});
        case 59:
            return putOnMenu(taught::firstDish, taught::developedSlot, 60);
        case 60:
            return stage.note(
                40, targetOf([this, row]() -> Node* { return management && row() ? &row()->node() : nullptr; }),
                to(61));
        case 61:
            return lead(onMenuRow(management, &FoodMenuCell::GuideGetSubBtn), [row] { row()->GuideSubCallfun(); },
                        to(62), {.caption = 41});
        case 62:
            return stage.talk(42, [this] {
                if (management) management->CloseLayer();
                report(value() = 63);
                edition().explainsByFilm ? playExplainer(1, to(63)) : checkGuide();
            });
        case 63:
            return stage.note(43, missionBox(), [this] {
                finish(UpLevel_Guide);
                checkGuide();
            });
    }
}
