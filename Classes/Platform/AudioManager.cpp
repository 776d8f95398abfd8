#include "Classes/Platform/AudioManager.h"

#include "Classes/Platform/base/NotBuilt.h"

AudioManager* AudioManager::Instance() {
    static AudioManager manager;
    return &manager;
}

bool AudioManager::Init() { return NOT_BUILT("AudioManager::Init"), false; }
void AudioManager::PlayBackground(uint16_t id, bool) { m_music = id; }
void AudioManager::PlayBackground(const std::string&, bool) { NOT_BUILT("AudioManager::PlayBackground"); }
void AudioManager::StopBackground() {}
int AudioManager::PlayEffect(uint16_t, bool) { return NOT_BUILT("AudioManager::PlayEffect"), -1; }
int AudioManager::PlayEffect(const std::string&, bool) { return NOT_BUILT("AudioManager::PlayEffect"), -1; }
void AudioManager::StopEffect(int) {}
void AudioManager::StopAllEffectAudio() {}
void AudioManager::SetPlayBackgroundAudio(bool on, bool) { m_musicOn = on; }
void AudioManager::SetPlayEffectAudion(bool on, bool) { m_effectsOn = on; }
