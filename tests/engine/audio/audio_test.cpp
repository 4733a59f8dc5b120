#include "engine/audio/Audio.h"

#include <SDL.h>
#include <SDL_mixer.h>
#include <gmock/gmock.h>

#include <algorithm>
#include <cmath>
#include <numbers>
#include <thread>

#include "engine/Log.h"
#include "engine/TemporaryFolder.h"
#include "engine/files/Files.h"

using namespace engine;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

std::shared_ptr<Sound> ramp(int frames) {
    auto sound = std::make_shared<Sound>();
    for (int i = 1; i <= frames; ++i) sound->samples.insert(sound->samples.end(), {std::int16_t(i), std::int16_t(-i)});
    sound->ready = true;
    return sound;
}

// Mixes the voices, and returns the left channel.
std::vector<int> played(Voices& voices, std::size_t frames, std::int16_t over = 0) {
    std::vector<std::int16_t> out(frames * 2, over);
    voices.mix(out.data(), frames);
    std::vector<int> left;
    for (std::size_t i = 0; i < out.size(); i += 2) left.push_back(out[i]);
    return left;
}

TEST(Voices, PlayToTheirEndOrRoundAndRound) {
    Voices voices;
    const SoundId once = voices.play(ramp(3), SoundKind::line, false, 1);
    EXPECT_THAT(played(voices, 2), ElementsAre(1, 2));
    const SoundId loop = voices.play(ramp(2), SoundKind::effect, true, 1);
    EXPECT_THAT(played(voices, 4, 32767), testing::Each(testing::Gt(32700))) << "loud, not broken";
    EXPECT_THAT(voices.takeFinished(), ElementsAre(once));
    EXPECT_FALSE(voices.position(once));
    EXPECT_THAT(played(voices, 3), ElementsAre(1, 2, 1));
    voices.play(ramp(0), SoundKind::line, true, 1);
    played(voices, 1);
    EXPECT_EQ(voices.takeFinished().size(), 1u) << "an empty sound cannot go round";

    voices.stop(loop);
    voices.stop(once);
    played(voices, 1000);
    EXPECT_THAT(voices.takeFinished(), ElementsAre()) << "a stopped sound did not finish";
    EXPECT_THAT(played(voices, 2), ElementsAre(0, 0));
}

TEST(Voices, ManyAtOnceAreTurnedDownAndNeverCut) {
    const auto tone = [](double strength, int frames) {
        auto sound = std::make_shared<Sound>();
        for (int i = 0; i < frames * 2; ++i)
            sound->samples.push_back(static_cast<std::int16_t>(strength * std::sin(std::numbers::pi / 100 * (i / 2))));
        sound->ready = true;
        return sound;
    };
    Voices voices;
    for (int i = 0; i < 8; ++i) voices.play(tone(20000, 3000), SoundKind::effect, false, 1);
    voices.play(tone(8000, 40000), SoundKind::line, false, 1);
    std::vector<int> out;
    while (out.size() < 39000) {
        const std::vector<int> more = played(voices, 1000);
        out.insert(out.end(), more.begin(), more.end());
    }
    int flat = 0, jump = 0;
    for (std::size_t i = 1; i < out.size(); ++i) {
        if (std::abs(out[i]) > 32000 && out[i] == out[i - 1]) ++flat;
        jump = std::max(jump, std::abs(out[i] - out[i - 1]));
    }
    EXPECT_LE(flat, 30) << "a wave that is cut off has long flat tops";
    EXPECT_LE(jump, 1200) << "and one that is turned down at once has steps";
    EXPECT_GT(*std::max_element(out.begin(), out.begin() + 2900), 30000);
    EXPECT_NEAR(*std::max_element(out.end() - 1000, out.end()), 8000, 1) << "alone, the rest is as loud as ever";
}

TEST(Voices, TheSameEffectAtOnceIsHeardOnce) {
    Voices voices;
    const auto coin = ramp(framesPerSecond / 2);
    EXPECT_NE(voices.play(coin, SoundKind::effect, false, 1), noSound);
    EXPECT_EQ(voices.play(coin, SoundKind::effect, false, 1), noSound);
    EXPECT_NE(voices.play(ramp(9), SoundKind::effect, false, 1), noSound) << "another sound";
    played(voices, framesPerSecond / 10);
    EXPECT_NE(voices.play(coin, SoundKind::effect, false, 1), noSound) << "a moment later";
}

TEST(Voices, SeekPauseAndVolume) {
    Voices voices;
    const SoundId sound = voices.play(ramp(framesPerSecond / 2), SoundKind::line, false, 0.5);
    EXPECT_EQ(voices.duration(sound), 0.5);
    voices.seek(sound, 0.25);
    EXPECT_EQ(voices.position(sound), 0.25);
    EXPECT_THAT(played(voices, 1), ElementsAre((framesPerSecond / 4 + 1) / 2));

    voices.pause(sound, true);
    played(voices, 1000);
    const auto position = voices.position(sound);
    EXPECT_EQ(played(voices, 1000), std::vector<int>(1000, 0));
    EXPECT_EQ(voices.position(sound), position);
    voices.pause(sound, false);

    voices.setVolume(SoundKind::effect, 0);
    EXPECT_GT(played(voices, 1000).back(), 0);
    voices.setVolume(SoundKind::line, 0);
    played(voices, 1000);
    voices.seek(sound, 9);
    EXPECT_EQ(played(voices, 1).back(), 0);
    EXPECT_THAT(voices.takeFinished(), ElementsAre(sound)) << "sounds run on at volume 0";
}

struct AudioTest : testing::Test {
    TemporaryFolder folder;
    LogCapture log;
    Audio audio;

    AudioTest() { setenv("SDL_AUDIODRIVER", "dummy", 1); }

    void until(const std::function<bool()>& done) {
        while (!done()) {
            audio.poll();
            std::this_thread::yield();
        }
    }

    // Writes a WAV file with a tenth of a second of sound: 8-bit samples, 8,000 a second.
    std::string wave() {
        const auto number = [](std::uint32_t n, int bytes) {
            std::string text;
            for (; bytes > 0; --bytes, n >>= 8) text += static_cast<char>(n);
            return text;
        };
        const std::string path = folder.path + "wave.mp3";  // what a file holds counts, not its name
        files.write(path, "RIFF" + number(836, 4) + "WAVEfmt " + number(16, 4) + number(1, 2) + number(1, 2) +
                              number(8000, 4) + number(8000, 4) + number(1, 2) + number(8, 2) + "data" +
                              number(800, 4) + std::string(800, '\x90'));
        return path;
    }
    // Writes an MP3 file with silence, in frames of 1,152 samples.
    std::string mp3(int frames = 40) {
        std::string content;
        for (int i = 0; i < frames; ++i) content += "\xFF\xFB\x90\xC4" + std::string(413, '\0');
        const std::string path = folder.path + "b.mp3";
        files.write(path, content);
        return path;
    }
};

TEST_F(AudioTest, BothFormatsPlayAndTheEndIsReportedOnce) {
    int ends = 0;
    const SoundId line = audio.playLine(wave(), false, 1, [&] { ++ends; });
    audio.pause(line);
    const SoundId stopped = audio.playLine(wave(), false, 1, [&] { ends += 100; });
    audio.stop(stopped);
    const SoundId effect = audio.playEffect(mp3(), true);
    audio.unloadEffect(mp3());
    until([&] { return audio.duration(line) && audio.duration(effect); });
    EXPECT_NEAR(*audio.duration(line), 0.1, 0.01);
    EXPECT_NEAR(*audio.duration(effect), 40 * 1152 / 44100.0, 0.06);
    audio.resume(line);
    until([&] { return ends > 0; });
    EXPECT_EQ(ends, 1);
    EXPECT_TRUE(audio.position(effect)) << "an unloaded effect plays on";

    for (const std::string& music : {wave(), mp3(), mp3()}) {
        audio.playMusic(music);
        until([] { return Mix_PlayingMusic(); });
    }
    audio.stopMusic();
    until([] { return !Mix_PlayingMusic(); });
    audio.playMusic(mp3());
    until([] { return Mix_PlayingMusic(); });
    audio.reset();
    EXPECT_FALSE(Mix_PlayingMusic());
    EXPECT_FALSE(audio.position(effect));
    EXPECT_THAT(log.lines, ElementsAre());
}

TEST_F(AudioTest, MusicGoesOnWhereItWas) {
    const auto playsAs = [](Mix_MusicType type) { return [type] { return Mix_GetMusicType(nullptr) == type; }; };
    audio.playMusic(mp3());
    until([] { return Mix_PlayingMusic() && Mix_GetMusicPosition(nullptr) > 0.2; });
    audio.playMusic(wave());
    until(playsAs(MUS_WAV));
    audio.playMusic(mp3(), true, Audio::From::whereItWas);
    until(playsAs(MUS_MP3));
    EXPECT_GT(Mix_GetMusicPosition(nullptr), 0.2);
}

TEST_F(AudioTest, WithoutADeviceSoundsStillEnd) {
    setenv("SDL_AUDIODRIVER", "none of these", 1);
    SDL_InitSubSystem(SDL_INIT_EVENTS);  // as a window does
    SDL_Event click{.type = SDL_MOUSEBUTTONUP};
    SDL_PushEvent(&click);
    bool ended = false;
    audio.playLine(wave(), false, 1, [&] { ended = true; });
    until([&] { return ended; });
    EXPECT_THAT(log.lines, ElementsAre(HasSubstr("silence")));
    EXPECT_TRUE(SDL_HasEvent(SDL_MOUSEBUTTONUP)) << "lost with the device";
    SDL_QuitSubSystem(SDL_INIT_EVENTS);
}

TEST_F(AudioTest, WhatPlaysOutlivesItsDeviceEachTime) {
    audio.setMusicVolume(0.5);
    audio.playMusic(mp3(400));
    until([] { return Mix_GetMusicPosition(nullptr) > 0.1; });
    int ends = 0;
    const SoundId line = audio.playLine(wave(), false, 1, [&] { ++ends; });
    until([&] { return audio.position(line) > 0.01; });
    const auto plug = [&](bool in) {
        setenv("SDL_AUDIODRIVER", in ? "dummy" : "none of these", 1);
        if (!in) audio.deviceGone();
        audio.setSuspended(true);
        audio.setSuspended(false);  // now it looks for a device
        const double heard = Mix_GetMusicPosition(nullptr);
        audio.poll();
        until([] { return Mix_PlayingMusic(); });
        EXPECT_GE(Mix_GetMusicPosition(nullptr), heard);
        EXPECT_EQ(Mix_VolumeMusic(-1), MIX_MAX_VOLUME / 2);
    };
    for (int loss = 1; loss <= 3; ++loss) {
        SCOPED_TRACE(loss);
        log.lines.clear();
        plug(false);
        EXPECT_THAT(log.lines, ElementsAre(HasSubstr("gone")));
        plug(true);
        EXPECT_THAT(log.lines, ElementsAre(HasSubstr("gone"), HasSubstr("is there")));
    }
    until([&] { return ends > 0; });
}

TEST_F(AudioTest, ADeviceThatGoesAsSoonAsItIsOpenedIsLeftAloneForAWhile) {
    const SoundId line = audio.playLine(mp3(), true);
    until([&] { return audio.position(line) > 0.0; });
    for (int i = 0; i < 5; ++i) {
        audio.deviceGone();
        audio.poll();
    }
    EXPECT_THAT(log.lines, ElementsAre(HasSubstr("gone"), HasSubstr("is there"), HasSubstr("gone")));
}

TEST_F(AudioTest, MissingAndBrokenFilesCostOneLineEach) {
    files.write(folder.path + "broken.mp3", "no sound");
    for (int i = 0; i < 2; ++i) {
        audio.preloadEffect("none.mp3");
        audio.playMusic("none.mp3");
        EXPECT_EQ(audio.playEffect("none.mp3"), noSound);
        bool ended = false;
        audio.playLine(folder.path + "broken.mp3", true, 1, [&] { ended = true; });
        until([&] { return ended; });
    }
    audio.stop(noSound);
    audio.seek(77, 1);
    EXPECT_THAT(log.lines, ElementsAre(HasSubstr("none.mp3"), HasSubstr("broken.mp3")));
}

}  // namespace
