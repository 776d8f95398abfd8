// Plays music and sound effects by their numbers in the sound table. If several files share a number, one is
// picked at random each time.
#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

struct AudioInfo {
    uint16_t id = 0;
    bool isSpaced = false;  // isn't played again within 0.7 s
    std::vector<std::string> paths;
};

class AudioManager {
public:
    static AudioManager* Instance();

    // Reads the sound table; false when there is none.
    bool Init();

    // Even while music is off, `id` is stored, so that the sound plays when the player switches music on. A
    // path isn't stored.
    void PlayBackground(uint16_t id, bool loop);
    void PlayBackground(const std::string& path, bool loop);
    void StopBackground();
    void StopAllBackgroundAudio() { StopBackground(); }

    // Returns a handle for StopEffect, or one of these numbers. `TooSoon`: a sound with gaps isn't repeated
    // yet.
    static constexpr int NothingPlays = -1, TooSoon = 0;
    int PlayEffect(uint16_t id, bool loop = false);
    int PlayEffect(const std::string& path, bool loop = false);
    void StopEffect(int handle);
    void StopAllEffectAudio();

    // The player's two switches, stored between runs if `save` is set.
    void SetPlayBackgroundAudio(bool on, bool save);
    void SetPlayEffectAudion(bool on, bool save);
    bool playsMusic() const { return m_musicOn; }
    bool playsEffects() const { return m_effectsOn; }
    uint16_t music() const { return m_music; }

private:
    // One of the sound's files; null when it has none.
    const std::string* pick(uint16_t id) const;

    std::map<uint16_t, AudioInfo> m_sounds;
    std::map<uint16_t, double> m_lastPlayed;  // when spaced sounds were last played, in ms of `Time::now`
    bool m_musicOn = true;
    bool m_effectsOn = true;
    uint16_t m_music = 0;  // id of the music that plays, or would if music were on; 0: none yet
};
