#include "app/public/items/RewardTip.h"

#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/MenuData.h"
#include "app/DataCenter/PetData.h"
#include "app/Define.h"
#include "app/Edition.h"
#include "app/IconPath.h"
#include "app/QVutil.h"
#include "app/public/FlyThrough.h"
#include "app/public/items/RewardStrip.h"
#include "app/texts/ProfileTexts.h"
#include "engine/scene/Loop.h"
#include "engine/ui/Image.h"
#include "rules/formulas/Pets.h"

using namespace engine;

namespace {

constexpr std::int64_t z = 200;
constexpr double TIP_H = 253, scale = 1.2;

}  // namespace

RewardTipModule::RewardTipModule() {
    Ways::reveals.all(*this);
    whenAllShown.push_back([] {
        MenuData->clearNewUnlockMenuData();
        PetData->clearNewPetData();
    });
}

RewardConfigData RewardTipModule::getRewardConfigData(int kind, int item_id, bool is_reward_icon) const {
    RewardConfigData data;
    int quality = 1;
    const auto found = [&](const std::string& name, const std::string& desc, std::string icon, int itsQuality) {
        data = {name, desc, std::move(icon), ""};
        quality = itsQuality;
    };
    if (kind == RW_HERO) {
        if (const auto* row = ConfigData->st_pet.find(item_id))
            found(row->pet_name, row->hobby, IconPath->PetHeadIcon(item_id), row->quality);
    } else if (kind == RW_MENU) {
        if (const auto* row = ConfigData->st_menu.find(item_id))
            found(row->menu_name, row->menu_desc, IconPath->getSmallMenuIcon(item_id), row->menu_quality);
        data.qualityImg = IconPath->getMenuQualityImage(quality);
    } else if (kind == RW_ADORN) {
        if (const auto* row = ConfigData->st_res_furniture.find(item_id)) {
            const auto* level = ConfigData->st_res_furniture_level.find(item_id, row->start_level);
            found(row->furniture_name, row->furniture_desc, level ? IconPath->getDecorationItem(level->pic_id) : "",
                  row->furniture_quality);
        }
        data.qualityImg = IconPath->getQualityImage(quality);
    } else if (kind == RW_PROP) {
        if (const auto* row = ConfigData->st_prop.find(item_id))
            found(row->name, row->desc, IconPath->getPropIcon(row->pic_id), row->quality);
    } else if (kind == RW_ICON) {
        if (const auto* row = ConfigData->st_head.find(item_id))
            found(row->name, row->skill_desc == Language->roleui.judge_not ? row->desc : row->skill_desc,
                  IconPath->headIcon(row->type, item_id), row->quality);
    } else if (kind == RW_MATERIALS) {
        if (const auto* row = ConfigData->st_menu_material.find(item_id))
            found(row->name, "", IconPath->getPropIcon(row->icon_id), row->quality);
    } else if (kind == RW_ICON_RIM) {
        if (const auto* row = ConfigData->st_pet_skin.find(pets::petOfSkin(item_id), item_id))
            found(row->skin_name, "", IconPath->PetHeadIcon(item_id), row->quality);
    } else {
        return {"", "", "", is_reward_icon ? IconPath->getPropQuality(quality) : ""};
    }
    if (is_reward_icon || data.qualityImg.empty()) data.qualityImg = IconPath->getPropQuality(quality);
    return data;
}

void RewardTipModule::addToShow(int kind, int item_id, std::int64_t number, Node* parent_node) {
    if (kind <= 0 || item_id <= 0)
        return QVutil->send_log("a reward without a kind or an id, from" + QVutil->printCallStack());
    present({kind, item_id, number}, parent_node);
}

void RewardTipModule::addToShow(const std::vector<Reward>& rewards, Node* parent_node) {
    for (const Reward& reward : rewards) addToShow(reward.reward_type, reward.item_id, reward.number, parent_node);
}

void RewardTipModule::add(const Reward& reward, Node* owner) {
    if (is_show) return rewards_array.push_back(reward);
    if (!Loop::current()->scene()) return;
    if (owner && edition().toastsEndWithScreen) watch(*owner);
    show(reward);
}

void RewardTipModule::watch(Node& owner) {
    const auto node = make<Node>();
    node->whenLeft([] {
        if (RewardTip->is_show) RewardTip->clean();
    });
    watcher = node;
    owner.addChild(node);
}

void RewardTipModule::show(const Reward& reward) {
    is_show = true;
    const auto reveal = reveals.find(reward.reward_type);
    Ref<Node> screen = reveal != reveals.end() ? reveal->second(reward) : nullptr;
    const std::int64_t depth = screen ? 0 : z;
    if (!screen) screen = toast(reward);
    if (!screen) return checkArray();
    reward_node = screen;
    // This also runs when the screen's scene ends, and the next reward follows on the new scene.
    screen->whenLeft([] {
        if (RewardTip->is_show) RewardTip->checkArray();
    });
    Loop::current()->scene()->addChild(screen, depth);
}

Ref<Node> RewardTipModule::toast(const Reward& reward) const {
    const LayoutMap map = QVutil->createCellNode(edition().layouts.reward);
    if (!fillRewardStrip(map, reward)) return nullptr;

    map.root->setScale(scale);
    flyThrough(*map.root,
               {.height = shownHeight(map["Image_baseMap_01"]), .beyond = TIP_H / 2, .rest = edition().rewardsRest});
    return map.root;
}

void RewardTipModule::checkArray() {
    if (!rewards_array.empty()) {
        const Reward next = rewards_array.front();
        rewards_array.pop_front();
        return show(next);
    }
    is_show = false;
    if (watcher) watcher->removeFromParent();
    for (const auto& tell : whenAllShown) tell();
}

void RewardTipModule::clean() {
    rewards_array.clear();
    if (reward_node) reward_node->removeFromParent();  // as it leaves, checkArray() finds nothing more to show
}
