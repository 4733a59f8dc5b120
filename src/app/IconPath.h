#pragma once

#include <set>
#include <string>
#include <string_view>

#include "app/Shared.h"
#include "engine/animation/Armature.h"
#include "engine/animation/Skeleton.h"

namespace engine {
class Image;
}

// Finds the pictures and figures for the game's ids. Pictures are returned as paths. The path of a missing one is
// empty, and an empty path shows nothing.
class IconPathModule {
public:
    bool checkFile(const std::string& filepath) const;
    // Returns the path, or an empty one if the file is missing: a picture loaded from that shows nothing.
    std::string ifThere(const std::string& path) const { return checkFile(path) ? path : ""; }
    // Plays a movement, or the figure's first one if it has none of that name.
    void checkAction(engine::Armature& armature, std::string_view act_name, std::string_view tx_name) const;
    // Shows the picture in its own size.
    void checkPathContent(engine::Image& image, const std::string& path) const;
    // Ends a portrait's current animation and plays the new one. Unless `is_loop`, the portrait then returns to its
    // idle loop.
    void changeAction(engine::Skeleton& modle, const std::string& play_animation = "normal",
                      bool is_loop = false) const;

    // ---- figures: never null; the default model replaces a missing one ----
    engine::Ref<engine::Armature> loadPetModle(int pet_id) const;
    engine::Ref<engine::Armature> PetInfoSamll(int icon_id) const { return loadPetModle(icon_id); }
    engine::Ref<engine::Armature> loadCsrModle(int Csr_id) const;
    engine::Ref<engine::Armature> CsrInfoSamll(int icon_id) const { return loadCsrModle(icon_id); }
    engine::Ref<engine::Skeleton> loadPetBigModle(int pet_big_id) const;
    engine::Ref<engine::Skeleton> PetIconBig(int icon_id) const { return loadPetBigModle(icon_id); }

    // ---- other animations: null if the file is missing; the folder is named like the file unless it is given ----
    engine::Ref<engine::Skeleton> otherSpineModle(std::string_view modleName, std::string_view folderName = "") const;
    engine::Ref<engine::Armature> otherArmatureModle(std::string_view modleName,
                                                     std::string_view folderName = "") const;

    // An effect, and the name of the movement that the caller is to play.
    struct Effect {
        engine::Ref<engine::Armature> armature;
        std::string movement;
        explicit operator bool() const { return static_cast<bool>(armature); }
    };
    enum ShowEffect {
        TX_headBadge = 1,
        TX_cornerHalo,
        TX_yellowNew,
        TX_blueNew,
        TX_risingLines,
        TX_summonHalo,
    };
    Effect loadShowLayerTx(int type_id) const;
    // The effect for a summoned pet, by its quality. The better qualities have two looks, from which `choose` picks.
    Effect loadPinZhiShowTx(int pinzhi, int choose) const;
    Effect loadSkinTX() const;

    // ---- recruitment and help ----
    std::string getHalfPinZhiImage(int pinzi) const;
    std::string getHalfPiFuPinZhiImage(int pinzi) const;
    std::string getHalfLihuiImage(int petId) const;
    std::string getSumnmonBg(int id) const;
    std::string getHelpPageImg(int help_type, int page_idx) const;  // pages count from 1; empty after the last

    // ---- icons ----
    std::string PetHeadIcon(int icon_id) const;  // of a pet, a skin or a head icon
    std::string headIcon(int head_type, int head_id) const;
    std::string getPropIcon(int prop_id) const;  // also of currencies and materials
    std::string getCurrency(int currency_type) const { return getPropIcon(currency_type); }
    std::string getDecorationItem(int item_id) const;
    std::string getMenuIcon(int menu_id) const;
    std::string getSmallMenuIcon(int menu_id) const;
    std::string skillIcon(int skill_id) const;
    std::string skillCircle(int career_limit) const;
    std::string presentIcon(int icon_id) const;
    std::string payIcon(int icon_id) const;
    std::string RankIcon(int level) const;
    std::string PlayerCTRankLevel(int ct_rank_level) const;  // 0 = without a grade
    std::string petLiHui(int icon_id) const;
    std::string getFurnitureSX(int sxType) const;
    std::string getFurnitureZan(int zan_type) const;
    std::string getJobIcon(int Job) const;
    std::string getRedPintIcon() const;
    std::string signDayImg(int sign_day) const;
    std::string leagueHobby(int hobby_index) const;
    std::string LoadingBg() const;  // one of several, at random
    std::string activityBgImg(int bg_id) const;
    std::string activityAssignChapterBgImg(std::string_view bg_id) const;

    // ---- qualities and grades ----
    std::string getPropQuality(int quality) const;
    std::string getQualityImage(int quality) const;
    std::string getPetQualityImage(int quality) const;
    std::string getPetQualityBigImage(int quality) const;
    std::string getPetTypeImage(int pet_type, bool type_key = false) const;
    std::string getPetQualityIcon(int pet_type) const { return getPetTypeImage(pet_type); }
    std::string marketPorpQuality(int quality) const;
    std::string skinBigQuality(int quality) const;
    std::string skinSmallQuality(int quality) const;
    std::string getMenuQualityImage(int quality) const;
    std::string getSmallQualityImage(int quality) const;
    std::string getMenuSetUIQuality(int quality) const;
    std::string getMenuTypeImageKE(int menu_quality) const;
    std::string getMateralBubbleQuality(int quality_type) const;
    std::string getMenuScoreImage(int score_type) const;
    std::string getMenuSetScoreImage(int score_type) const;
    std::string menuSetScore(int score_type) const;
    std::string Menu_Panzi(int level) const;

private:
    template <class... Values>
    std::string picture(std::string_view pattern, const Values&... values) const;
    engine::Ref<engine::Armature> armature(const std::string& folder, const std::string& name) const;
    engine::Ref<engine::Armature> modelOrDefault(const std::string& folder, const char* kind, int id) const;
    Effect effect(const std::string& name, const std::string& movement) const;
    bool isNew(const std::string& fault) const { return told.insert(fault).second; }

    mutable std::set<std::string> told;  // faults that have been logged, so that each is logged only once
};
inline Shared<IconPathModule> IconPath;
