#include "app/public/QvSound.h"

#include <array>
#include <bit>
#include <cstdlib>

#include "app/Edition.h"
#include "engine/Random.h"
#include "engine/Strings.h"
#include "engine/audio/Audio.h"
#include "engine/files/Files.h"
#include "engine/files/Settings.h"
#include "engine/scene/Loop.h"
#include "rules/formulas/Pets.h"

using namespace engine;

namespace {

constexpr const char* soundWork = "sound_work";
constexpr const char* musicWork = "music_work";
constexpr const char* soundsVolume = "sounds_volume";
constexpr const char* musicsVolume = "musics_volume";

constexpr const char* greeting = "sound/UI_chuchang/sound_appear_%d.wav";

// The names of the files in a pet's folder. The first placeholder is for the pet; the second, if there is one, for the
// number of the take.
const char* patternOf(PetVoice voice) {
    switch (voice) {
        case PetVoice::login:
            return "sound_login_%d.mp3";
        case PetVoice::leave:
            return "sound_offincome_%d.mp3";
        case PetVoice::libao:
            return "sound_present_%d.mp3";
        case PetVoice::market:
            return "sound_market_%d.mp3";
        case PetVoice::ad:
            return "sound_ad_%d.mp3";
        case PetVoice::uplevel:
            return "sound_resup_%d.mp3";
        case PetVoice::rank:
            return "sound_rank_%d.mp3";
        case PetVoice::mission:
            return "sound_mission_start_%d.mp3";
        case PetVoice::missionReward:
            return "sound_mission_end_%d.mp3";
        case PetVoice::load:
            return "sound_furniture_%d.mp3";
        case PetVoice::cook:
            return "sound_cook_s_%d.mp3";
        case PetVoice::pet:
            return "sound_appear_%d.wav";
        case PetVoice::favor:
            return "sound_favorup_%d_%d.wav";
        case PetVoice::favorUp:
            return "sound_favorlvup_%d.wav";
        case PetVoice::skin:
            return "sound_clothes_%d_%d.mp3";
        case PetVoice::setpet:
            return "sound_pro_%d.mp3";
        case PetVoice::activity:
            return "sound_activity_%d.mp3";
        case PetVoice::welcome:
            return "sound_welcome_%d.mp3";
        case PetVoice::farewall:
            return "sound_farewall_%d.mp3";
        case PetVoice::order:
            return "sound_order_%d.mp3";
        case PetVoice::bonappetite:
            return "sound_bonappetite_%d.mp3";
        case PetVoice::bonappetite_1:
            return "sound_bonappetite_%d_1.mp3";
        case PetVoice::touch:
            return "sound_dialogue_%d.mp3";
        case PetVoice::event:
            return "sound_event_%d.mp3";
        case PetVoice::get_new_skin:
            return "sound_skin_appear_%d.mp3";
    }
    return "";
}

// How a pet sounds at a moment for which nothing was recorded.
const char* moodOf(PetVoice voice) {
    switch (voice) {
        case PetVoice::libao:
        case PetVoice::missionReward:
        case PetVoice::favor:
        case PetVoice::skin:
        case PetVoice::bonappetite:
        case PetVoice::bonappetite_1:
            return "glad";
        case PetVoice::ad:
        case PetVoice::uplevel:
        case PetVoice::favorUp:
        case PetVoice::setpet:
        case PetVoice::get_new_skin:
            return "proud";
        case PetVoice::farewall:
            return "sulky";
        default:
            return "hello";
    }
}

// Returns the path of the recording, which may be there as the other kind of file, mp3 or wav. Empty if there is
// neither.
std::string recorded(std::string path) {
    if (files.exists(path)) return path;
    path.replace(path.size() - 3, 3, path.ends_with("mp3") ? "wav" : "mp3");
    return files.exists(path) ? path : "";
}

// Returns the pet whose voice a model has: for a skin, its pet; for the two hosts of the event pages, the pet that they
// are modelled on.
int speakerOf(int model) {
    if (model == 6045) return 6009;
    if (model == 6059) return 6008;
    return pets::petOfSkin(model);
}

// Returns a sound of the pet's synthetic voice, which has only a few calls. Lines that the tables name have files of
// their own.
std::string madeVoice(int model, PetVoice voice, std::string_view detail) {
    constexpr const char* calls = "sound/Pet_music/%d_%s.mp3";
    const int pet_id = speakerOf(model);
    if (voice == PetVoice::pet) return recorded(formatText(greeting, pet_id));
    if (voice == PetVoice::cook && !detail.empty()) {
        const char* mood = detail.ends_with("_s") ? "proud" : detail.ends_with("_a") ? "glad" : "sulky";
        return recorded(formatText(calls, pet_id, mood));
    }
    if (voice == PetVoice::touch || voice == PetVoice::event) {
        if (!detail.empty()) return recorded(formatText("sound/Pet_music/%s.mp3", detail));
    }
    return recorded(formatText(calls, pet_id, moodOf(voice)));
}

void stop(SoundId& sound) { audio.stop(std::exchange(sound, noSound)); }

void play(SoundId& last, const char* folder, std::string_view name) {
    stop(last);
    last = audio.playEffect(formatText("sound/%s/%s.mp3", folder, name));
}

}  // namespace

void QvSoundModule::init() {
    const auto paths = []<class Table>(const Table& table) {
        return std::bit_cast<std::array<std::string_view, sizeof(Table) / sizeof(std::string_view)>>(table);
    };
    for (const auto path : paths(music)) {
        if (files.exists(path)) audio.preloadMusic(path);
    }
    for (const auto path : paths(sounds)) {
        if (files.exists(path)) audio.preloadEffect(path);
    }
    setSoundWork(getSoundWork());
    setMusicWork(getMusicWork());
    setSoundVolume(getSoundVolume());
    setMusicVolume(getMusicVolume());
    ChangeMusic(music.login_name);
}

void QvSoundModule::ClearAudio() {
    clearTimer();
    audio.stopAllEffects();
    audio.stopAllLines();
    audio.stopMusic();
    current_music.clear();
    line = last_story = last_guide = last_pet = noSound;
    last_pet_name.clear();
    mapScale_open_key = crowdAllowed;
    SaveSound_Key = false;
}

// ---- the player's settings ----

bool QvSoundModule::getSoundWork() const { return settings.getTruth(soundWork, true); }
bool QvSoundModule::getMusicWork() const { return settings.getTruth(musicWork, true); }
double QvSoundModule::getSoundVolume() const { return settings.getNumber(soundsVolume, 1); }
double QvSoundModule::getMusicVolume() const { return settings.getNumber(musicsVolume, 1); }

void QvSoundModule::setSoundWork(bool on) {
    settings.set(soundWork, on);
    applyVolumes();
}

void QvSoundModule::setMusicWork(bool on) {
    settings.set(musicWork, on);
    applyVolumes();
}

void QvSoundModule::setSoundVolume(double volume) {
    settings.set(soundsVolume, volume);
    applyVolumes();
}

void QvSoundModule::setMusicVolume(double volume) {
    settings.set(musicsVolume, volume);
    applyVolumes();
}

double QvSoundModule::heardSounds() const { return getSoundWork() ? getSoundVolume() : 0; }
double QvSoundModule::heardMusic() const { return getMusicWork() ? getMusicVolume() : 0; }

void QvSoundModule::applyVolumes() const {
    audio.setEffectsVolume(heardSounds());
    audio.setVolume(line, heardSounds());
    if (timer == Scheduler::none) audio.setMusicVolume(heardMusic());  // a fade sets the volume itself
}

// ---- music ----

void QvSoundModule::ChangeMusic(std::string_view path) {
    if (path == current_music) return;
    clearTimer();
    current_music = path;
    if (getMusicWork()) startMusic();
}

// The restaurant's music resumes where a screen with its own music interrupted it, so that its later parts are heard
// too.
void QvSoundModule::startMusic() const {
    audio.playMusic(current_music, true,
                    current_music == music.main_name ? Audio::From::whereItWas : Audio::From::start);
}

void QvSoundModule::delayChangeMusic(std::string_view path, double delay) {
    if (path == current_music) return;
    clearTimer();
    current_music = path;
    if (!getMusicWork()) return;
    timer = Loop::current()->scheduler.eachFrame([this, delay, left = delay](double dt) mutable {
        left -= dt;
        if (left > 0) return audio.setMusicVolume(heardMusic() * left / delay);
        clearTimer();
        startMusic();
    });
}

void QvSoundModule::clearTimer() {
    if (timer == Scheduler::none) return;
    if (Loop::current()) Loop::current()->scheduler.cancel(timer);
    timer = Scheduler::none;
    audio.setMusicVolume(heardMusic());
}

// ---- the voice line ----

void QvSoundModule::playSoundMusic(std::string_view path, bool loop, Finished finished) {
    stopJapanSound();
    if (!path.empty()) line = audio.playLine(path, loop, heardSounds(), std::move(finished));
}

void QvSoundModule::stopJapanSound() { stop(line); }

void QvSoundModule::PlayJapanPetSound(int pet_id, PetVoice voice, std::string_view detail, Finished finished) {
    if (pet_id > 0 && edition().petsTalk)
        playSoundMusic(getJapanPetSound(pet_id, voice, detail), false, std::move(finished));
}

std::string QvSoundModule::getJapanPetSound(int pet_id, PetVoice voice, std::string_view detail) const {
    if (pet_id <= 0) return "";
    if (voice == PetVoice::event) pet_id = pets::petOfSkin(pet_id);
    const std::string folder = formatText("sound/Pet_japan/%d/", pet_id);
    if (voice == PetVoice::get_new_skin && detail.empty()) return "";
    const char* pattern = detail.empty() || voice == PetVoice::get_new_skin ? patternOf(voice)
                          : voice == PetVoice::cook                         ? "%s_%d.mp3"
                                                                            : "%s.mp3";
    const std::string path =
        detail.empty() ? formatText(pattern, pet_id, randomBetween(1, 3)) : formatText(pattern, detail, pet_id);
    const std::string recording = recorded(folder + path);
    return recording.empty() ? madeVoice(pet_id, voice, detail) : recording;
}

std::string QvSoundModule::getPetMusic(std::string_view stem) const {
    if (edition().petsAreSilent) return "";
    const std::string path = formatText("sound/Pet_music/%s.mp3", stem);
    return files.exists(path) ? path : "";
}

void QvSoundModule::PlayMissionVoice(int number) {
    playSoundMusic(formatText("sound/Pet_japan/Mission/mission_clear0%d.mp3", number));
}

std::optional<double> QvSoundModule::MissionVoiceSecond(int number) {
    constexpr double seconds[] = {1, 2, 6, 3, 3};
    if (number < 1 || number > 5) return {};
    return seconds[number - 1];
}

// ---- other sounds ----

void QvSoundModule::playUISound(std::string_view name) const { audio.playEffect(formatText("sound/UI/%s.mp3", name)); }

void QvSoundModule::playStorySound(std::string_view name) { play(last_story, "TC", name); }
void QvSoundModule::clearLastStory() { stop(last_story); }
void QvSoundModule::playGuideSound(std::string_view name) { play(last_guide, "YD", name); }
void QvSoundModule::clearLastGuide() { stop(last_guide); }

void QvSoundModule::playPetSound(int pet_id) {
    if (edition().petsAreSilent) return;
    clearLastPet();
    last_pet_name = formatText(greeting, pet_id);
    last_pet = audio.playEffect(last_pet_name);
}

void QvSoundModule::clearLastPet() {
    if (last_pet == noSound) return;
    stop(last_pet);
    audio.unloadEffect(last_pet_name);
}
