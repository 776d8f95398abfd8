// The sounds of attacks and deaths.
#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <optional>

class GameObject;
class INode;

enum ActionSoundType {
    SoundBeforeAction,  // the attacker begins to strike
    SoundAfterAction,   // his strike has ended, and something may fly to the target
    SoundActionResult,  // the target is hit
    SoundDeath,
};

class ActionSoundPlayer {
public:
    static ActionSoundPlayer* GetInstance();

    void PlayActionSound(const INode* node, ActionSoundType kind);

private:
    using ActionSound = std::array<int16_t, SoundDeath + 1>;  // rows of the sound table, by `ActionSoundType`
    ActionSoundPlayer();
    // Returns a row of the sound table; below 1: no sound.
    int soundOf(const INode* node, ActionSoundType kind);
    // Returns the sounds of an object's kind, from its table. Returns nothing if the tables don't have this
    // kind.
    static std::optional<ActionSound> tableSounds(const GameObject& object);

    // By node id: sounds from `ActionSound.xml`, and those found in the tables so far.
    std::map<int, ActionSound> m_sounds;
};
