#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>

#include "app/Shared.h"
#include "engine/audio/Voices.h"
#include "engine/scene/Scheduler.h"

// The files of the sound effects, by the moment at which they play.
struct SoundFiles {
    std::string_view touch_name = "sound/UI/UI_dianji.mp3";
    std::string_view typewriter = "sound/UI/sound_typing.wav";
    std::string_view sure_menu_cook = "sound/UI/sound_menu_cook.mp3";
    std::string_view menu_cook_b = "sound/UI/sound_menu_cook_b.mp3";  // a dish turned out well
    std::string_view menu_cook_c = "sound/UI/sound_menu_cook_c.mp3";  // a dish didn't turn out well
    std::string_view sound_menu_cook_tf = "sound/UI/sound_menu_cook_tf.mp3";
    std::string_view pet_favour_level = "sound/UI/sound_pet_lvup.mp3";
    std::string_view sound_summon = "sound/UI/sound_summon.mp3";
    std::string_view sound_account1 = "sound/UI/sound_account1.mp3";  // a guest pays, with 1 to 5 likes
    std::string_view sound_account2 = "sound/UI/sound_account2.mp3";  // a guest pays, with 6 to 9 likes
    std::string_view sound_account3 = "sound/UI/sound_account3.mp3";  // a guest pays, with 10 likes or more
    std::string_view sound_getmenu = "sound/UI/sound_getmenu.mp3";
    std::string_view sound_level_up = "sound/UI/sound_res_lvup.mp3";
    std::string_view sound_delete_adorn = "sound/UI/sound_delete.mp3";
    std::string_view sound_putdown = "sound/UI/sound_putdown.mp3";
    std::string_view sound_turn = "sound/UI/sound_turn.mp3";
    std::string_view sound_copy = "sound/UI/sound_copy.mp3";
    std::string_view sound_full = "sound/UI/sound_full.mp3";  // a whole floor or wall laid in one go
    std::string_view sound_choose = "sound/UI/sound_choose.mp3";
    std::string_view sound_crowd = "sound/UI/sound_crowd.mp3";
    std::string_view sound_baseup = "sound/UI/sound_baseup.mp3";
    std::string_view soud_WeiMu_Up = "sound/UI/sound_fight.mp3";
    std::string_view sound_guide = "sound/UI/sound_guide.mp3";
    std::string_view sound_guide2 = "sound/UI/sound_guide2.mp3";
    std::string_view sound_guide_jp = "sound/Pet_japan/sound_guide_jp.mp3";
    std::string_view sound_leaveGame = "sound/leaveGame.mp3";
};

struct MusicFiles {
    std::string_view main_name = "sound/UI/bgm_main.mp3";
    std::string_view login_name = "sound/UI/bgm_login.mp3";
    std::string_view battle_name = "sound/UI/UI_battle.mp3";
    std::string_view bgm_cook = "sound/UI/bgm_cook.mp3";
    std::string_view bgm_pet = "sound/UI/bgm_pet.mp3";
    std::string_view bgm_summon = "sound/UI/bgm_summon.mp3";
    std::string_view bgm_furniture = "sound/UI/bgm_furniture.mp3";
    std::string_view bgm_guide = "sound/UI/bgm_guide.mp3";
    std::string_view theme_name_1 = "sound/ThemeUI/bgm_1.mp3";
    std::string_view theme_name_9 = "sound/ThemeUI/bgm_9.mp3";
    std::string_view bgm_theme_league = "sound/UI/bgm_theme_league.mp3";
};

// The moments at which a pet of the Japanese edition has something to say.
enum class PetVoice {
    login,
    leave,  // what was earned while the player was away
    libao,  // gift packs
    market,
    ad,
    uplevel,
    rank,
    mission,
    missionReward,
    load,
    cook,     // detail: the file's stem, by the dish's score
    pet,      // joins the restaurant
    favor,    // was fed
    favorUp,  // was fed, and likes the player more than before
    skin,
    setpet,  // got a job
    activity,
    welcome,
    farewall,
    order,
    bonappetite,
    bonappetite_1,
    touch,         // detail: the file's stem
    event,         // detail: the file's stem; a skin may stand for its pet
    get_new_skin,  // detail: the skin
};

// Music, sound effects and voices, and how loud the player wants them.
//
// A screen plays an effect with audio.playEffect(QvSound->sounds.sound_choose). Music goes through ChangeMusic, so that
// a screen can ask for music that is already playing without restarting it.
class QvSoundModule {
public:
    static constexpr SoundFiles sounds{};
    static constexpr MusicFiles music{};

    ~QvSoundModule() { clearTimer(); }
    // Loads the sounds, applies the player's settings and starts the login's music. Call this when all other modules
    // are loaded.
    void init();
    // Stops all sounds and the music, for a restart.
    void ClearAudio();

    // ---- the player's settings ----
    // Sounds or music that are switched off stay silent at any volume, and keep their volume for later.
    void setSoundWork(bool on);
    bool getSoundWork() const;
    void setSoundVolume(double volume);
    double getSoundVolume() const;
    void setMusicWork(bool on);
    bool getMusicWork() const;
    void setMusicVolume(double volume);
    double getMusicVolume() const;

    // ---- music ----
    void ChangeMusic(std::string_view path);
    void PlayBgmForMain() { ChangeMusic(music.main_name); }
    // Fades the music out within `delay` seconds, and then starts the new one.
    void delayChangeMusic(std::string_view path, double delay);
    void clearTimer();

    // ---- the voice line: a new one cuts off the one before ----
    using Finished = std::function<void()>;  // called when the line has been heard to its end
    void playSoundMusic(std::string_view path, bool loop = false, Finished finished = {});
    void stopJapanSound();
    // Plays a pet's voice line. Pet 0 means nobody, and leaves the current line alone.
    void PlayJapanPetSound(int pet_id, PetVoice voice, std::string_view detail = "", Finished finished = {});
    // Returns the recording or, if there is none, a call in the pet's synthetic voice.
    std::string getJapanPetSound(int pet_id, PetVoice voice, std::string_view detail = "") const;
    // Returns the file with a pet's line, for the editions other than Japan's. `stem` is its name in the tables. Empty
    // if there is no such file, and always in Korea.
    std::string getPetMusic(std::string_view stem) const;
    void PlayMissionVoice(int number);
    static std::optional<double> MissionVoiceSecond(int number);

    // ---- other sounds ----
    void playUISound(std::string_view name) const;
    void playStorySound(std::string_view name);
    void clearLastStory();
    void playGuideSound(std::string_view name);
    void clearLastGuide();
    void playPetSound(int pet_id);  // its greeting; never in Korea
    void clearLastPet();

    static constexpr double closeBy = 1.3;  // the zoom from which the guests can be heard
    // Screens that cover the restaurant hold off the murmur of its guests.
    enum Crowd { crowdAllowed = 1, crowdHeldOff = 2 };
    void playMapScaleSound(std::optional<Crowd> crowd = {}) { mapScale_open_key = crowd.value_or(mapScale_open_key); }
    void clearMapScaleSound(std::optional<Crowd> crowd = {}) { playMapScaleSound(crowd); }

    bool SaveSound_Key = false;  // Japan: the manager announces the next loading of the map

private:
    // The volumes that the player has set, or 0 for what he has switched off.
    double heardSounds() const;
    double heardMusic() const;
    void applyVolumes() const;
    void startMusic() const;

    std::string current_music;
    engine::Scheduler::Handle timer = engine::Scheduler::none;
    engine::SoundId line = engine::noSound;
    engine::SoundId last_story = engine::noSound, last_guide = engine::noSound, last_pet = engine::noSound;
    std::string last_pet_name;
    Crowd mapScale_open_key = crowdAllowed;
};
inline Shared<QvSoundModule> QvSound;
