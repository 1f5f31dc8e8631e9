#include "engine/audio/simple/CDOpenALSupport.h"
#include "engine/file/XXTEAUtil.h"
#include "tests/audio/Listening.h"

#include <random>

using namespace ccaudio;

namespace {

using SoundFiles = Listening;

TEST_F(SoundFiles, AreTakenOrRefusedByFormat)
{
    constexpr int refused = 0;
    struct Case {
        std::string name;
        int format, channels, rate, result;
    };
    for (auto [name, format, channels, rate, result] : std::initializer_list<Case>{
             {"a.wav", SF_FORMAT_WAV | SF_FORMAT_PCM_U8, 1, 22050, AL_FORMAT_MONO8},
             {"b.WAV", SF_FORMAT_WAV | SF_FORMAT_PCM_U8, 2, 8000, AL_FORMAT_STEREO8},
             {"c", wave16, 2, 48000, AL_FORMAT_STEREO16},
             {"d.caf", SF_FORMAT_CAF | SF_FORMAT_PCM_24, 2, 44100, AL_FORMAT_STEREO16},
             {"e.aiff", SF_FORMAT_AIFF | SF_FORMAT_FLOAT, 1, 44100, AL_FORMAT_MONO16},
             {"f.ogg", ogg, 1, 32000, AL_FORMAT_MONO16},
             {"g.opus", SF_FORMAT_OGG | SF_FORMAT_OPUS, 1, 48000, AL_FORMAT_MONO16},
             {"h.flac", SF_FORMAT_FLAC | SF_FORMAT_PCM_16, 1, 44100, AL_FORMAT_MONO16},
             {"i.mp3", SF_FORMAT_MPEG | SF_FORMAT_MPEG_LAYER_III, 2, 44100, AL_FORMAT_STEREO16},
             {"j.wav", SF_FORMAT_WAV | SF_FORMAT_PCM_24, 1, 44100, refused},
             {"k.wav", wave16 | SF_ENDIAN_BIG, 1, 44100, refused},
             {"l.wav", wave16, 3, 44100, refused},
             {"m.ogg", ogg, 3, 44100, refused},
             {"n.wav", wave16, 1, 4, refused},
         }) {
        SCOPED_TRACE(name);
        logged.clear();
        record(name, {.seconds = 0.5, .format = format, .channels = channels, .rate = rate});
        const auto samples = CDGetOpenALAudioData(name);
        EXPECT_EQ(result, samples ? samples->format : refused);
        EXPECT_EQ(samples ? 0u : 1u, logged.size());
        if (!samples) continue;

        auto* audio = SimpleAudioEngine::getInstance();
        auto expectTheTone = [&] {
            const Heard heard = listen();
            EXPECT_NEAR(400, heard.hertz(), 15);
            EXPECT_NEAR(amplitude, heard.left(), 0.03);
        };
        audio->playEffect(name);
        expectTheTone();
        audio->stopAllEffects();
        audio->playBackgroundMusic(name, true);
        wait(1.2);
        expectTheTone();
        audio->stopBackgroundMusic();
    }
}

TEST_F(SoundFiles, AreNotReadBeforeTheyPlayUnlessTheyAreSigned)
{
    record("large.ogg", {.format = ogg});
    const std::string sound = game.read("large.ogg");
    std::filesystem::resize_file(game / "large.ogg", std::uintmax_t(1) << 40);   // no memory could hold it
    auto* crypt = cc::XXTEAUtil::getInstance();
    crypt->setXXTEAKeyAndSign("key", "SIGN");
    const std::span bytes(reinterpret_cast<const std::uint8_t*>(sound.data()), sound.size());
    game.write("signed.ogg", "SIGN" + std::string(cc::xxtea_encrypt(bytes, "key").text()));

    auto* audio = SimpleAudioEngine::getInstance();
    for (const char* file : {"large.ogg", "signed.ogg"}) {
        audio->playBackgroundMusic(file);
        EXPECT_NEAR(amplitude, listen().left(), 0.03) << file;
    }
    crypt->cleanupXXTEAKeyAndSign();
}

TEST_F(SoundFiles, ThatAreDamagedPlayWhatTheyHaveOrNothing)
{
    record("empty.wav", {.seconds = 0});
    record("a.wav", {.seconds = 0.05});
    record("a.ogg", {.seconds = 0.05, .format = ogg});
    record("a.caf", {.seconds = 0.05, .format = SF_FORMAT_CAF | SF_FORMAT_FLOAT});
    auto* audio = SimpleAudioEngine::getInstance();
    auto play = [&](const std::string& file) {
        audio->playEffect(file);
        audio->playBackgroundMusic(file, true);
        wait(0.02);
        audio->unloadEffect(file);
    };

    game.write("text.ogg", "no sound");
    for (const char* file : {"empty.wav", "text.ogg", "missing.wav", "", ".", "/dev/zero"}) {
        play(file);
        EXPECT_FALSE(audio->isBackgroundMusicPlaying()) << file;
        EXPECT_TRUE(listen().isSilent()) << file;
    }

    game.write("boastful.wav", game.read("a.wav").replace(40, 4, "\xf0\xff\xff\x7f"));   // the size of its data
    EXPECT_EQ(2u * 2205, CDGetOpenALAudioData("boastful.wav")->bytes.size());

    std::minstd_rand random;
    for (const std::string file : {"a.wav", "a.ogg", "a.caf"})
        for (int round = 0; round < 60; ++round) {
            std::string bytes = game.read(file);
            if (round % 3 == 0) bytes.resize(random() % bytes.size());
            else bytes[random() % 64] = char(random());
            game.write(std::to_string(round) + file, bytes);
            play(std::to_string(round) + file);
        }
}

}
