#include "Classes/Platform/device/AudioManager.h"

#include "Classes/Data/Row.h"
#include "Classes/Data/Tinyxml_loader.h"
#include "Classes/Platform/base/Globals.h"
#include "Classes/Platform/base/Helpers.h"
#include "Classes/Platform/base/LocalFile.h"
#include "engine/audio/Audio.h"
#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/base/Time.h"
#include "engine/files/Files.h"

namespace {

constexpr double GapMs = 700;                   // between two plays of a spaced sound
constexpr const char* MuteDevice = "XR-K4417";  // its effects stutter

}  // namespace

AudioManager* AudioManager::Instance() {
    static AudioManager manager;
    return &manager;
}

bool AudioManager::Init() {
    auto document = Tinyxml_loader::LoadTiXmlCodument("sound/sound.xml");
    if (!Row(document)) {
        engine::log("audio: no sound table");
        return false;
    }
    for (Row group : Row(document))
        for (Row row : group) {
            AudioInfo sound{.id = row.u16("ID"), .isSpaced = row.u8("TimeGap") != 0};
            SplitStdString(row.text("Path"), ";", sound.paths);
            std::erase(sound.paths, "");
            m_sounds.try_emplace(sound.id, std::move(sound));  // the first row of a number counts
        }
    return true;
}

const std::string* AudioManager::pick(uint16_t id) const {
    auto sound = m_sounds.find(id);
    if (sound == m_sounds.end() || sound->second.paths.empty()) return nullptr;
    return &sound->second.paths[size_t(engine::randomInt()) % sound->second.paths.size()];
}

void AudioManager::PlayBackground(uint16_t id, bool loop) {
    m_music = id;
    if (auto path = pick(id)) PlayBackground(*path, loop);
}

void AudioManager::PlayBackground(const std::string& path, bool loop) {
    if (m_musicOn) engine::Audio::playMusic(engine::fullPath(path), loop);
}

void AudioManager::StopBackground() { engine::Audio::stopMusic(); }

int AudioManager::PlayEffect(uint16_t id, bool loop) {
    if (g_bLowConfig || !m_effectsOn || g_strDeviceInfo == MuteDevice) return NothingPlays;
    auto sound = m_sounds.find(id);
    if (sound == m_sounds.end()) return NothingPlays;
    if (sound->second.isSpaced) {
        double now = engine::Time::now();
        auto last = m_lastPlayed.find(id);
        if (last != m_lastPlayed.end() && now - last->second <= GapMs) return TooSoon;
        m_lastPlayed[id] = now;
    }
    auto path = pick(id);
    return path ? PlayEffect(*path, loop) : NothingPlays;
}

int AudioManager::PlayEffect(const std::string& path, bool loop) {
    return engine::Audio::playEffect(engine::fullPath(path), loop);
}

void AudioManager::StopEffect(int handle) { engine::Audio::stopEffect(handle); }
void AudioManager::StopAllEffectAudio() { engine::Audio::stopEffects(); }

void AudioManager::SetPlayBackgroundAudio(bool on, bool save) {
    m_musicOn = on;
    constexpr bool loop = true;
    if (m_music != 0) {
        if (on)
            PlayBackground(m_music, loop);
        else
            StopBackground();
    }
    if (save) SaveLocalFile();
}

void AudioManager::SetPlayEffectAudion(bool on, bool save) {
    m_effectsOn = on;
    if (!on) StopAllEffectAudio();
    if (save) SaveLocalFile();
}
