// Japan's short lessons after the tutorial: one for each of six screens, on its first visit. A lesson that is
// interrupted begins again on the next visit.
#include "app/CTAdorn/CTChangeCircle.h"
#include "app/CTGuide/CTGuide.h"
#include "app/Edition.h"
#include "app/Furniture/FurnitureLayer.h"
#include "app/Menu/MenuProduceLayer.h"
#include "app/Menu/MenuSceneLayer.h"
#include "app/Pet/PetDetailLayer.h"
#include "app/Pet/PetSceneLayer.h"
#include "app/Pet/PetfavourLayer.h"
#include "engine/files/Settings.h"

using namespace engine;

namespace {

constexpr int begun = 1;

std::function<void()> ending(const char* lesson) {
    return [lesson] { settings.set(lesson, int{CTGuideManageModule::Finished}); };
}

// Returns a target that covers a whole column of things, from the first to the last.
GuideTarget spanning(GuideTarget top, GuideTarget bottom) {
    return [top, bottom]() -> std::optional<Rect> {
        const auto first = top(), last = bottom();
        if (!first || !last) return first;
        return Rect{first->x, last->y, first->width, first->top() - last->y};
    };
}

}  // namespace

bool CTGuide::teaches(const char* lesson) {
    if (!edition().hasLessons || value() < TwoLevel_Guide) return false;
    const int progress = settings.getInteger(lesson);
    if (progress <= 0) settings.set(lesson, begun);
    return progress < Finished;
}

void CTGuide::petCheckGuide(int step) {
    constexpr auto lesson = "petGuide";
    if (!teaches(lesson)) return;
    const Then next = [this, step] { petCheckGuide(step + 1); };
    const auto card = [this] { return pets ? pets->getGuideNeed() : LayoutMap(); };
    const auto spot = [this](int type) -> GuideTarget {
        return [this, type] { return pet ? pet->getGuideNeed(type) : std::nullopt; };
    };
    const auto stroke = [this] { pet->getGuideNeed(); };
    const auto treat = [this] { return favour ? favour->getGuideNeed(1).find("Image_di") : nullptr; };
    switch (step) {
        case 1:
            if (!card()) return ending(lesson)();
            return stage.hand(targetOf([card] { return card().find("Image_kuang1"); }),
                              [this] { pets->openDetailForGuide(); }, {.caption = 100});
        case 2:
            return stage.talk(101, next);
        case 3:
            return lead(spot(PetPortrait::ears), stroke, next);
        case 4:
            return stage.talk(102, next);
        case 5:
            return lead(spot(PetPortrait::face), stroke, next);
        case 6:
            return stage.talk(103, next);
        case 7:
            return lead(pet["Button_add"], [this] { pet->openFavourForGuide(); }, next, {.caption = 104});
        case 8:
            return favour ? stage.talk(105, next) : ending(lesson)();
        case 9:
            if (!treat()) return ending(lesson)();
            return lead(targetOf(treat), [this] { favour->getGuideNeed(2); }, ending(lesson), {.caption = 106});
    }
}

void CTGuide::rankCheckGuide(int step) {
    constexpr auto lesson = "rankGuide";
    if (!teaches(lesson)) return;
    const Then next = [this, step] { rankCheckGuide(step + 1); };
    switch (step) {
        case 1:
            return stage.talk(200, next);
        case 2:
            return stage.note(201, ranking["CheckBox_popularity"], next);
        case 3:
            return stage.note(202, ranking["Button_fanye2"], next);
        case 4:
            if (!ranking["Button_fanye2"]()) return next();  // at the highest grade
            return leadToButton(ranking, "Button_fanye2", next, {.caption = 203});
        case 5:
            return stage.talk(204, ending(lesson));
    }
}

void CTGuide::presentCheckGuide(int step) {
    constexpr auto lesson = "presentGuide";
    if (!teaches(lesson)) return;
    const Then next = [this, step] { presentCheckGuide(step + 1); };
    constexpr const char* shelves[] = {"CheckBox_kejibi", "CheckBox_jinbi", "CheckBox_youqingdian"};
    switch (step) {
        case 1:
            return stage.talk(300, next);
        case 2:
            press(gifts.find("CheckBox_lb"));  // the shelves are on the first page
            [[fallthrough]];
        case 3:
        case 4:
            return leadToButton(giftShop, shelves[step - 2], next);
        case 5:
            return stage.talk(301, next);
        case 6:
            return leadToButton(gifts, "CheckBox_ck", ending(lesson), {.caption = 302});
    }
}

void CTGuide::missionCheckGuide(int step) {
    constexpr auto lesson = "missionGuide";
    if (!teaches(lesson)) return;
    const Then next = [this, step] { missionCheckGuide(step + 1); };
    const auto toTab = [this, next](const char* tab, int caption = 0) {
        leadToButton(missions, tab, next, {.caption = caption});
    };
    switch (step) {
        case 1:
            return stage.talk(400, next);
        case 2:
            return toTab("CheckBox_sideline");
        case 3:
            return stage.talk(401, next);
        case 4:
            return toTab("CheckBox_daily", 402);
        case 5:
            return stage.talk(403, next);
        case 6:
            return toTab("CheckBox_weekly");
        case 7:
            return stage.talk(404, ending(lesson));
    }
}

void CTGuide::menuCheckGuide(int step) {
    constexpr auto lesson = "menuGuide";
    if (!teaches(lesson)) return;
    const Then next = [this, step] { menuCheckGuide(step + 1); };
    const auto onCard = [this](const char* button) { return book ? book->CheckGuide(true).find(button) : nullptr; };
    // To explain the button that unlocks a recipe, shows it on a recipe that the player already has.
    const auto showUnlocking = [onCard](bool shown) {
        if (!onCard("Button_unlock")) return false;
        onCard("Button_unlock")->setVisible(shown);
        onCard("Button_produce")->setVisible(!shown);
        return true;
    };
    if (step >= 5 && !kitchen) return;
    switch (step) {
        case 1:
            return stage.talk(500, next);
        case 2:
            if (showUnlocking(true)) stage.note(501, targetOf([onCard] { return onCard("Button_unlock"); }), next, 0.5);
            return;
        case 3:
            return stage.talk(502, next);
        case 4:
            if (!showUnlocking(false)) return;
            return lead(targetOf([onCard] { return onCard("Button_produce"); }),
                        [this] { book->TouchOpenProduce(Guide_MenuID); }, next, {.caption = 503, .delay = 0.5});
        case 5:
            return stage.note(504, kitchen["ScrollView_cailiao"], next);
        case 6:
            return stage.note(505, kitchen["Image_di1"], next);
        case 7:
            return stage.note(506, targetOf([this] { return kitchen ? kitchen->helpBtn.get() : nullptr; }),
                              ending(lesson));
    }
}

void CTGuide::fillCart() {
    const auto card = shop->getGuideNeed(1);
    const int before = FurnitureData->getShopCarNumber(card->config_id);
    card->TouchBuyFunc();
    if (FurnitureData->getShopCarNumber(card->config_id) > before) inCart = card->config_id;
}

// Takes the lesson's piece out of the cart: the next save would pay for it, though the player has not asked for it.
void CTGuide::emptyCart() {
    if (inCart) FurnitureData->removeShopCarData(std::exchange(inCart, 0));
}

void CTGuide::furnitureCheckGuide(int step) {
    constexpr auto lesson = "furnitureGuide";
    if (!teaches(lesson)) return;
    const Then next = [this, step] { furnitureCheckGuide(step + 1); };
    const auto card = [this] { return shop ? shop->getGuideNeed(1) : std::nullopt; };
    const auto onCard = [card](const char* part) {
        return targetOf([card, part] { return card() ? card()->uimap.find(part) : nullptr; });
    };
    switch (step) {
        case 1:
            return stage.talk(600, next);
        case 2:
            press(shop.find("CheckBox_goumai"));
            return stage.note(601, shop["CheckBox_goumai"], next);
        case 3:
            return leadToButton(shop, "CheckBox_zhuoyi", next, {.caption = 602, .delay = 0.5});
        case 4:
            return lead(onCard("Button_buy"), [this] { fillCart(); }, next, {.caption = 603, .delay = 0.5});
        case 5:
            return stage.note(604, shop["Button_3"], next);
        case 6:
            return stage.talk(605, next);
        case 7:
            return lead(onCard("Image_quality"), [card, this] { emptyCart(), card()->TouchLookFunc(); }, next);
        case 8:
            return stage.talk(606, next);
        case 9:
            return stage.note(607, onRing(CTChangeCircle::turnButton), next);
        case 10:
            if (!CTChangeCircle::current()) return next();
            CTChangeCircle::current()->showUpgradeButton(true);
            return stage.note(608, onRing(CTChangeCircle::upgradeButton), [next] {
                if (auto* ring = CTChangeCircle::current()) ring->showUpgradeButton();
                next();
            });
        case 11:
            return stage.talk(609, next);
        case 12:
            if (!onRing(CTChangeCircle::removeButton)()) return next();  // the shop has refused the piece
            return lead(
                onRing(CTChangeCircle::removeButton), [] { CTChangeCircle::current()->TouchForRemove(); }, next);
        case 13:
            return stage.talk(610, next);
        case 14:
            return stage.note(611, spanning(arranging["Image_clearflower"], arranging["Image_all"]), next);
        case 15:
            return stage.note(612, arranging["Button_3"], next);
        case 16:
            return stage.note(613, arranging["helpBtn"], ending(lesson));
    }
}
