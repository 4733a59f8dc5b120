#include "app/IconPath.h"

#include <algorithm>
#include <array>

#include "app/DataCenter/DyHeadIcon.h"
#include "app/DataCenter/DyHelper.h"
#include "app/Edition.h"
#include "app/QVutil.h"
#include "app/texts/PetTexts.h"
#include "engine/Log.h"
#include "engine/Random.h"
#include "engine/Strings.h"
#include "engine/files/Files.h"
#include "engine/ui/Image.h"
#include "rules/formulas/Pets.h"
#include "rules/formulas/Recipes.h"

using namespace engine;

namespace {

constexpr int defaultModel = 6001;
constexpr int loadingPictures = 11;

int upTo5(int quality) { return std::min(quality, 5); }

// Whether an id is a plain file name. Ids that are texts come from tables and servers, and must not lead to another
// folder.
bool isPlainName(std::string_view name) {
    return name.find_first_of("/\\") == name.npos && name.find("..") == name.npos;
}

// Return a grade as the names of pictures spell it: "a+" or, in some folders, "A+".
std::string gradeLetters(int grade) {
    return std::string(grade >= 1 && grade <= recipes::gradeCount ? recipes::gradeName(grade) : "");
}
std::string gradeCapitals(int grade) {
    std::string text = gradeLetters(grade);
    for (char& letter : text)
        if (letter >= 'a' && letter <= 'z') letter -= 'a' - 'A';
    return text;
}

// Returns an entry of the list, counted from 1, or an empty text for a number that the list doesn't have.
template <std::size_t count>
std::string entry(const std::array<const char*, count>& list, int number) {
    return number >= 1 && number <= static_cast<int>(count) ? list[static_cast<std::size_t>(number - 1)] : "";
}

}  // namespace

bool IconPathModule::checkFile(const std::string& filepath) const { return files.exists(filepath); }

template <class... Values>
std::string IconPathModule::picture(std::string_view pattern, const Values&... values) const {
    const std::string path = formatText(pattern, values...);
    if (checkFile(path)) return path;
    if (isNew(path)) log("missing picture {}", path);
    return "";
}

// ---- figures and effects ----

void IconPathModule::checkAction(Armature& armature, std::string_view act_name, std::string_view tx_name) const {
    if (armature.hasMovement(act_name)) {
        armature.play(act_name);
        return;
    }
    const std::string fault = formatText("动画:%s没有动作:%s", tx_name, act_name);
    if (isNew(fault)) QVutil->send_log(fault, LogType::MissingResource);
    armature.play(0);
}

void IconPathModule::checkPathContent(Image& image, const std::string& path) const {
    image.setOwnSize(true);
    image.load(path);
}

void IconPathModule::changeAction(Skeleton& modle, const std::string& play_animation, bool is_loop) const {
    const std::string idle = "normal";
    const std::string& to = play_animation;
    const std::string from = modle.fields.get<std::string>("currAnimation", idle);
    if (from != to) modle.clear();
    if (from != idle && to != idle) modle.queue(from + "_end");
    modle.queue(to + "_start");
    modle.queue(to, is_loop);
    if (!is_loop) {
        modle.queue(idle + "_start");
        modle.queue(idle, true);
    }
    modle.fields.set("currAnimation", to);
}

Ref<Armature> IconPathModule::armature(const std::string& folder, const std::string& name) const {
    const std::string file = folder + "/" + name + ".ExportJson";
    return checkFile(file) && armatures.addFile(file) ? armatures.create(name) : nullptr;
}

Ref<Armature> IconPathModule::modelOrDefault(const std::string& folder, const char* kind, int id) const {
    const std::string name = kind + std::to_string(id), substitute = kind + std::to_string(defaultModel);
    if (auto model = armature(folder + "/" + name, name)) return model;
    if (isNew(name)) log("no model {}: {} takes its place", name, substitute);
    if (auto model = armature(folder + "/" + substitute, substitute)) return model;
    if (isNew(substitute)) log("no model {} either: nothing shows", substitute);
    return make<Armature>(substitute, nullptr);
}

Ref<Armature> IconPathModule::loadPetModle(int pet_id) const {
    return modelOrDefault("res/battle/pet", "PET_", pet_id);
}

Ref<Armature> IconPathModule::loadCsrModle(int Csr_id) const {
    return modelOrDefault("res/battle/csr", "CSR_", Csr_id);
}

Ref<Skeleton> IconPathModule::loadPetBigModle(int pet_big_id) const {
    for (const int id : {pet_big_id, defaultModel}) {
        const std::string path = formatText("res/battle/lihui/SP_%d/SP_%d", id, id);
        if (checkFile(path + ".atlas"))
            if (auto portrait = Skeleton::load(path + ".json", path + ".atlas")) return portrait;
        if (isNew(path)) log("no portrait {}", path);
    }
    return make<Skeleton>("", nullptr, 1);
}

Ref<Skeleton> IconPathModule::otherSpineModle(std::string_view modleName, std::string_view folderName) const {
    const std::string_view folder = folderName.empty() ? modleName : folderName;
    if (isPlainName(modleName) && isPlainName(folder)) {
        const std::string path = formatText("res/battle/%s/%s", folder, modleName);
        if (checkFile(path + ".atlas")) return Skeleton::load(path + ".json", path + ".atlas");
    }
    const std::string fault = formatText("宠物立绘模型：%s没有", modleName);
    if (isNew(fault)) QVutil->send_log(fault, LogType::MissingResource);
    return nullptr;
}

Ref<Armature> IconPathModule::otherArmatureModle(std::string_view modleName, std::string_view folderName) const {
    const std::string_view folder = folderName.empty() ? modleName : folderName;
    if (isPlainName(modleName) && isPlainName(folder))
        if (auto made = armature(formatText("TX/%s", folder), std::string(modleName))) return made;
    const std::string fault = formatText("动画模型：%s没有", modleName);
    if (isNew(fault)) QVutil->send_log(fault, LogType::MissingResource);
    return nullptr;
}

IconPathModule::Effect IconPathModule::effect(const std::string& name, const std::string& movement) const {
    if (auto made = armature("TX/" + name, name)) return {made, movement};
    const std::string fault = formatText("特效：%s.ExportJson没有", name);
    if (isNew(fault)) QVutil->send_log(fault, LogType::MissingResource);
    return {};
}

IconPathModule::Effect IconPathModule::loadShowLayerTx(int type_id) const {
    const std::string name =
        entry<6>({"TX_cathead", "TX_new02_copy", "TX_new", "TX_new02", "TX_summon02", "TX_summon03"}, type_id);
    return effect(name, type_id == TX_yellowNew ? "TX_new01" : name);
}

IconPathModule::Effect IconPathModule::loadPinZhiShowTx(int pinzhi, int choose) const {
    const int quality = std::min(pinzhi, 4);
    const std::string name = choose == 1
                                 ? entry<4>({"TX_summon_N", "TX_summon_R", "TX_summon_SR1", "TX_summon_UR1"}, quality)
                                 : entry<4>({"TX_summon_N", "TX_summon_R", "TX_summon_SR2", "TX_summon_UR2"}, quality);
    return effect(name, name);
}

IconPathModule::Effect IconPathModule::loadSkinTX() const { return effect("TX_summon_skin", "TX_summon_skin"); }

// ---- recruitment and help ----

std::string IconPathModule::getHalfPinZhiImage(int pinzi) const {
    return picture("UI/recruitmentUI/pinzhi/pinzhibg/ZP_%d.png", pinzi);
}

std::string IconPathModule::getHalfPiFuPinZhiImage(int pinzi) const {
    return picture("UI/recruitmentUI/pinzhi/pifuBg/ZP_%d.png", pinzi);
}

std::string IconPathModule::getHalfLihuiImage(int petId) const {
    return picture("UI/recruitmentUI/pinzhi/lihui/%d.png", petId);
}

std::string IconPathModule::getSumnmonBg(int id) const {
    const bool own = !edition().pictures.empty();
    const std::string folder = formatted("UI/{}recruitmentUI/", edition().pictures);
    const std::string path = picture(folder + (own ? "" : "recruitmentUI/") + "recruitmentUI_%d.png", id);
    return path.empty() ? folder + "recruitmentUI_1.png" : path;
}

std::string IconPathModule::getHelpPageImg(int help_type, int page_idx) const {
    if (help_type < 1 || help_type > HELP_TYPE_LEN) return "";
    return ifThere("UI/japanUI/helperBG/" + formatText(DyHelperModule::imgName[help_type], std::to_string(page_idx)));
}

// ---- icons ----

std::string IconPathModule::PetHeadIcon(int icon_id) const { return picture("UI/Icon/pet/%d.png", icon_id); }

std::string IconPathModule::headIcon(int head_type, int head_id) const {
    return head_type >= HEADTYPE_PET && head_type <= HEADTYPE_SKIN ? PetHeadIcon(head_id) : "";
}

std::string IconPathModule::getPropIcon(int prop_id) const { return picture("UI/Icon/prop/%d.png", prop_id); }

std::string IconPathModule::getDecorationItem(int item_id) const {
    return picture("UI/Icon/furniture/%d.png", item_id);
}

std::string IconPathModule::getMenuIcon(int menu_id) const { return picture("UI/Icon/menu/%d.png", menu_id); }

std::string IconPathModule::getSmallMenuIcon(int menu_id) const {
    return picture("UI/Icon/small_menu/%d.png", menu_id);
}

std::string IconPathModule::skillIcon(int skill_id) const { return picture("UI/Icon/skill/%d.png", skill_id); }

std::string IconPathModule::skillCircle(int career_limit) const {
    const int job = career_limit >= 1 && career_limit <= 3 ? career_limit : 4;
    return picture("UI/Icon/skill/%s.png", Language->petui.skillCircle[job].icon_id);
}

std::string IconPathModule::presentIcon(int icon_id) const { return picture("UI/Icon/mall/%d.png", icon_id); }

std::string IconPathModule::payIcon(int icon_id) const { return picture("UI/payUI/CZ_chongzhixiang%02d.png", icon_id); }

std::string IconPathModule::RankIcon(int level) const { return picture("UI/Icon/rank/%d.png", level); }

std::string IconPathModule::PlayerCTRankLevel(int ct_rank_level) const {
    return ct_rank_level > 0 ? picture("UI/Icon/plevelxrank/rank_%d.png", ct_rank_level) : "";
}

std::string IconPathModule::petLiHui(int icon_id) const {
    const std::string path = picture("UI/Icon/lihui/%d.png", icon_id);
    return path.empty() ? formatText("UI/Icon/lihui/%d.png", defaultModel) : path;
}

std::string IconPathModule::getFurnitureSX(int sxType) const { return picture("UI/furnitureUI/sx/SX_0%d.png", sxType); }

std::string IconPathModule::getFurnitureZan(int zan_type) const {
    return entry<2>({"UI/furnitureUI/furniture_-up.png", "UI/furnitureUI/furniture_-.png"}, zan_type);
}

std::string IconPathModule::getJobIcon(int Job) const {
    return entry<3>(
        {"UI/managementUI/icon_jingli.png", "UI/managementUI/icon_chushi.png", "UI/managementUI/icon_fuwuyuan.png"},
        Job);
}

std::string IconPathModule::getRedPintIcon() const { return picture("UI/gonggong/hongdian.png"); }

std::string IconPathModule::signDayImg(int sign_day) const {
    return picture("UI/presentUI/word/LB_day%d.png", sign_day);
}

std::string IconPathModule::leagueHobby(int hobby_index) const {
    const std::string taste =
        entry<5>({"GLword_suan", "GLword_tian", "GLword_la", "GLword_xian1", "GLword_xian"}, hobby_index);
    return formatText("UI/managementUI/word/%s.png", taste);
}

std::string IconPathModule::LoadingBg() const {
    const std::string path = picture("UI/loading/mloading%d.png", randomBetween(1, loadingPictures));
    return path.empty() ? "UI/loading/mloading1.png" : path;
}

std::string IconPathModule::activityBgImg(int bg_id) const {
    return picture("UI/activityUI/background/%02d.png", bg_id);
}

std::string IconPathModule::activityAssignChapterBgImg(std::string_view bg_id) const {
    if (!isPlainName(bg_id)) return "";
    return picture(formatted("UI/{}activityUI/chapterPoster/%s.png", edition().pictures), bg_id);
}

// ---- qualities and grades ----

std::string IconPathModule::getPropQuality(int quality) const {
    return picture("UI/petUI/pinzhi/pet_sxkuang_%d.png", upTo5(quality));
}

std::string IconPathModule::getQualityImage(int quality) const {
    return picture("UI/furnitureUI/furniture_diwen%02d.png", upTo5(quality));
}

std::string IconPathModule::getPetQualityImage(int quality) const {
    return picture("UI/Pinzhikuang01/%d.png", upTo5(quality));
}

std::string IconPathModule::getPetQualityBigImage(int quality) const {
    return picture("UI/petUI/pinzhi/%d.png", upTo5(quality));
}

std::string IconPathModule::getPetTypeImage(int pet_type, bool type_key) const {
    return picture(type_key ? "UI/petUI/pinzhi/%s.png" : "UI/petUI/pinzhi/pet_%s.png",
                   pet_type >= 1 && pet_type <= 5 ? pets::qualityName(pet_type) : "");
}

std::string IconPathModule::marketPorpQuality(int quality) const {
    return picture("UI/Pinzhikuang01/market_%d.png", quality);
}

std::string IconPathModule::skinBigQuality(int quality) const {
    return picture("UI/petUI/pinzhi/skin/big/%d.png", quality);
}

std::string IconPathModule::skinSmallQuality(int quality) const {
    return picture("UI/petUI/pinzhi/skin/skin/small/skin_%d.png", quality);
}

std::string IconPathModule::getMenuQualityImage(int quality) const {
    return picture("UI/menuUI/menu_quality/%d.png", upTo5(quality));
}

std::string IconPathModule::getSmallQualityImage(int quality) const {
    return picture("UI/menuUI/menu_quality/small_%d.png", upTo5(quality));
}

std::string IconPathModule::getMenuSetUIQuality(int quality) const {
    return picture("UI/menuUI/menu_quality/di_%d.png", upTo5(quality));
}

std::string IconPathModule::getMenuTypeImageKE(int menu_quality) const {
    return picture("UI/kearaUI/menu_quality/menuKE_%s.png", menu_quality);
}

std::string IconPathModule::getMateralBubbleQuality(int quality_type) const {
    return picture("UI/menuUI/produceUI/produceUI_%d.png", quality_type);
}

std::string IconPathModule::getMenuScoreImage(int score_type) const {
    return picture("UI/menuUI/menu_%s.png", gradeLetters(score_type));
}

std::string IconPathModule::getMenuSetScoreImage(int score_type) const {
    return picture("UI/menuUI/menu_quality/%s.png", gradeCapitals(score_type));
}

std::string IconPathModule::menuSetScore(int score_type) const {
    return picture("UI/menuUI/produce_set_quality/%s.png", gradeCapitals(score_type));
}

std::string IconPathModule::Menu_Panzi(int level) const {
    return entry<6>({"UI/managementUI/manageUI_di_C.png", "UI/managementUI/manageUI_di_B.png",
                     "UI/managementUI/manageUI_di_A.png", "UI/managementUI/manageUI_di_S.png",
                     "UI/managementUI/manageUI_di_S.png", "UI/managementUI/manageUI_di_SSS.png"},
                    level);
}
