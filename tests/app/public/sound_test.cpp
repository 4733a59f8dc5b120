#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "app/DataCenter/ConfigData.h"
#include "app/Edition.h"
#include "app/public/QvSound.h"
#include "engine/Log.h"
#include "engine/TemporaryFolder.h"
#include "engine/audio/Audio.h"
#include "engine/files/Files.h"
#include "engine/files/Settings.h"
#include "engine/scene/Loop.h"

using namespace engine;
using testing::EndsWith;
using testing::HasSubstr;

namespace {

struct SoundTest : testing::Test {
    SoundTest() {
        files = Files(PROJECT_ROOT, "");
        settings = Settings();
        start();
    }
    ~SoundTest() override {
        QvSound.unload();
        audio.close();
        files = Files();
        QV_COUNTRY = Country::Korea;
    }
    void start() {
        QvSound.load();
        QvSound->init();
    }
    static double effectVolume() { return audio.volume(audio.playEffect(QvSound->sounds.sound_choose, true)).value(); }

    LogCapture log;
    Loop loop;
};

TEST_F(SoundTest, EverySoundThatTheGameNamesIsThere) {
    for (const char* name : {"UI_tishiying", "UI_qieye", "UI_shengji"}) QvSound->playUISound(name);
    for (const char* name : {"5003_1", "5003_2"}) QvSound->playStorySound(name);
    const auto& music = QvSound->music;
    for (const auto track :
         {music.main_name, music.battle_name, music.bgm_cook, music.bgm_pet, music.bgm_summon, music.bgm_furniture,
          music.bgm_guide, music.theme_name_1, music.theme_name_9, music.bgm_theme_league, music.login_name})
        QvSound->ChangeMusic(track);
    EXPECT_THAT(log.lines, testing::IsEmpty());
}

TEST_F(SoundTest, VolumesOutliveARestartAndWhatIsOffIsSilent) {
    QvSound->setMusicVolume(0.3);
    QvSound->setSoundVolume(0.6);
    start();
    EXPECT_FLOAT_EQ(audio.getMusicVolume(), 0.3);
    EXPECT_FLOAT_EQ(effectVolume(), 0.6);

    QvSound->playSoundMusic(QvSound->sounds.sound_leaveGame);
    QvSound->setSoundWork(false);
    QvSound->setMusicWork(false);
    start();
    EXPECT_EQ(audio.getMusicVolume(), 0);
    EXPECT_EQ(effectVolume(), 0);
    QvSound->setSoundVolume(0.5);  // the slider is moved while the sounds are off
    EXPECT_EQ(effectVolume(), 0);
    QvSound->setSoundWork(true);
    EXPECT_FLOAT_EQ(effectVolume(), 0.5);
}

TEST_F(SoundTest, MusicFadesFromThePlayersVolumeAndBackToIt) {
    QvSound->setMusicVolume(0.5);
    EXPECT_THAT(audio.playingMusic(), EndsWith("bgm_login.mp3"));
    QvSound->delayChangeMusic(QvSound->music.bgm_pet, 2);
    loop.advance(1);
    EXPECT_THAT(audio.playingMusic(), EndsWith("bgm_login.mp3"));
    EXPECT_NEAR(audio.getMusicVolume(), 0.25, 0.01);
    loop.advance(1.1);
    EXPECT_THAT(audio.playingMusic(), EndsWith("bgm_pet.mp3"));
    EXPECT_EQ(audio.getMusicVolume(), 0.5);

    QvSound->delayChangeMusic(QvSound->music.bgm_cook, 2);
    loop.advance(1);
    QvSound->PlayBgmForMain();  // overtakes the fade
    loop.advance(2);
    EXPECT_THAT(audio.playingMusic(), EndsWith("bgm_main.mp3"));
    EXPECT_EQ(audio.getMusicVolume(), 0.5);

    QvSound->ClearAudio();
    EXPECT_EQ(audio.playingMusic(), "");
    QvSound->PlayBgmForMain();
    EXPECT_NE(audio.playingMusic(), "");
}

TEST_F(SoundTest, PetsOfJapanFindTheirRecordings) {
    const auto path = [](int pet, PetVoice voice, const char* detail = "") {
        return QvSound->getJapanPetSound(pet, voice, detail);
    };
    EXPECT_THAT(path(6001, PetVoice::pet), HasSubstr("sound_appear_6001.wav"));
    EXPECT_EQ(path(6001, PetVoice::event, "null"), "") << "a line without a voice";
    EXPECT_EQ(path(6001, PetVoice::get_new_skin), "");

    TemporaryFolder package;
    files = Files(package.path, package.path);
    for (const char* name :
         {"sound_event_6001.wav", "sound_cook_a_6001.mp3", "hello.mp3", "sound_skin_appear_600101.mp3"})
        files.write(std::string("sound/Pet_japan/6001/") + name, "");
    EXPECT_THAT(path(600101, PetVoice::event), EndsWith("6001/sound_event_6001.wav"));
    EXPECT_THAT(path(6001, PetVoice::cook, "sound_cook_a"), EndsWith("6001/sound_cook_a_6001.mp3"));
    EXPECT_THAT(path(6001, PetVoice::touch, "hello"), EndsWith("6001/hello.mp3"));
    EXPECT_THAT(path(6001, PetVoice::get_new_skin, "600101"), EndsWith("sound_skin_appear_600101.mp3"));
}

TEST_F(SoundTest, EveryPetHasAVoiceForEveryMoment) {
    const ConfigDataModule tables;
    for (const auto& pet : tables.st_pet) {
        for (int voice = 0; voice <= static_cast<int>(PetVoice::get_new_skin); ++voice) {
            const auto moment = static_cast<PetVoice>(voice);
            const char* detail = moment == PetVoice::get_new_skin ? "600101" : "";
            EXPECT_NE(QvSound->getJapanPetSound(pet.pet_id, moment, detail), "") << pet.pet_id << " at " << voice;
        }
        for (const char* grade : {"sound_cook_s", "sound_cook_a", "sound_cook_b"})
            EXPECT_NE(QvSound->getJapanPetSound(pet.pet_id, PetVoice::cook, grade), "") << pet.pet_id << " " << grade;
    }
    for (const int host : {6045, 6059, 600102})
        EXPECT_NE(QvSound->getJapanPetSound(host, PetVoice::activity), "") << host << ", of no pet's id";
    QV_COUNTRY = Country::China;
    for (const auto& face : tables.st_pet_face) {
        EXPECT_NE(QvSound->getPetMusic(face.music), "") << face.word;
        EXPECT_NE(QvSound->getJapanPetSound(face.pet_id, PetVoice::touch, face.music), "") << face.word;
    }
}

TEST_F(SoundTest, ANewLineCutsOffTheOneBefore) {
    const std::string_view longLine = QvSound->sounds.sound_leaveGame, click = QvSound->sounds.touch_name;
    std::string ended;
    const auto speak = [&](std::string_view path, const char* name) {
        QvSound->playSoundMusic(path, false, [&ended, name] { ended += name; });
    };
    speak(longLine, "cut off");
    speak(click, "1");
    while (ended.empty()) audio.poll();
    EXPECT_EQ(ended, "1");

    speak(click, "2");
    QvSound->PlayJapanPetSound(0, PetVoice::welcome);  // no pet has this id, so it doesn't cut off the line
    while (ended.size() < 2) audio.poll();
    EXPECT_EQ(ended, "12");
}

}  // namespace
