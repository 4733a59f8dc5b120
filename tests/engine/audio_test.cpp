#include "engine/audio/Audio.h"

#include <gmock/gmock.h>

#include <thread>

#include "engine/Log.h"
#include "engine/TemporaryFolder.h"
#include "engine/files/Files.h"

using namespace engine;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

std::shared_ptr<const Samples> ramp(int frames) {
    auto samples = std::make_shared<Samples>();
    for (int i = 1; i <= frames; ++i) samples->insert(samples->end(), {std::int16_t(i), std::int16_t(-i)});
    return samples;
}

// What comes out on the left.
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
    EXPECT_THAT(played(voices, 4, 32767), ElementsAre(32767, 32767, 32767, 32767)) << "loud, not broken";
    EXPECT_THAT(voices.takeFinished(), ElementsAre(once));
    EXPECT_FALSE(voices.position(once));
    EXPECT_THAT(played(voices, 3), ElementsAre(1, 2, 1));
    voices.play(std::make_shared<Samples>(), SoundKind::line, true, 1);
    played(voices, 1);
    EXPECT_EQ(voices.takeFinished().size(), 1u) << "an empty sound cannot go round";

    voices.stop(loop);
    voices.stop(once);
    played(voices, 1000);
    EXPECT_THAT(voices.takeFinished(), ElementsAre()) << "a stopped sound did not finish";
    EXPECT_THAT(played(voices, 2), ElementsAre(0, 0));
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

    // A tenth of a second of 8 bits at 8,000 a second.
    std::string wave() {
        const auto number = [](std::uint32_t n, int bytes) {
            std::string text;
            for (; bytes > 0; --bytes, n >>= 8) text += static_cast<char>(n);
            return text;
        };
        const std::string path = folder.path + "a.wav";
        files.write(path, "RIFF" + number(836, 4) + "WAVEfmt " + number(16, 4) + number(1, 2) + number(1, 2) +
                              number(8000, 4) + number(8000, 4) + number(1, 2) + number(8, 2) + "data" +
                              number(800, 4) + std::string(800, '\x90'));
        return path;
    }
    // Silence of 40 frames of 1,152 samples.
    std::string mp3() {
        std::string content;
        for (int i = 0; i < 40; ++i) content += "\xFF\xFB\x90\xC4" + std::string(413, '\0');
        const std::string path = folder.path + "b.mp3";
        files.write(path, content);
        return path;
    }
};

TEST_F(AudioTest, BothFormatsPlayAndTheEndIsReportedOnce) {
    int ends = 0;
    const SoundId line = audio.playLine(wave(), false, 1, [&] { ++ends; });
    ASSERT_NEAR(audio.duration(line).value_or(0), 0.1, 0.01);
    const SoundId stopped = audio.playLine(wave(), false, 1, [&] { ends += 100; });
    audio.stop(stopped);
    const SoundId effect = audio.playEffect(mp3(), true);
    EXPECT_NEAR(audio.duration(effect).value_or(0), 40 * 1152 / 44100.0, 0.06);
    audio.playMusic(mp3());
    audio.setMusicVolume(0.5);
    audio.unloadEffect(mp3());
    while (ends == 0) {
        audio.poll();
        std::this_thread::yield();
    }
    EXPECT_EQ(ends, 1);
    EXPECT_TRUE(audio.position(effect)) << "an unloaded effect plays on";
    audio.reset();
    EXPECT_FALSE(audio.position(effect));
    EXPECT_THAT(log.lines, ElementsAre());
}

TEST_F(AudioTest, WithoutADeviceSoundsStillEnd) {
    setenv("SDL_AUDIODRIVER", "none of these", 1);
    bool ended = false;
    ASSERT_NE(audio.playLine(wave(), false, 1, [&] { ended = true; }), noSound);
    while (!ended) {
        audio.poll();
        std::this_thread::yield();
    }
    EXPECT_THAT(log.lines, ElementsAre(HasSubstr("silence")));
}

TEST_F(AudioTest, MissingAndBrokenFilesCostOneLineEach) {
    files.write(folder.path + "broken.mp3", "no sound");
    for (int i = 0; i < 2; ++i) {
        audio.preloadEffect("none.mp3");
        audio.poll();
        audio.playMusic("none.mp3");
        EXPECT_EQ(audio.playEffect("none.mp3"), noSound);
        EXPECT_EQ(audio.playLine(folder.path + "broken.mp3"), noSound);
    }
    audio.stop(noSound);
    audio.seek(77, 1);
    EXPECT_THAT(log.lines, ElementsAre(HasSubstr("none.mp3"), HasSubstr("broken.mp3")));
}

}  // namespace
