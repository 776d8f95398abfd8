// The sounds of an attack: before it, when it is struck, when it hits, and when a unit dies.
#pragma once

#include <array>
#include <cstdint>
#include <map>

class INode;

enum ActionSoundType { SoundBeforeAction, SoundAfterAction, SoundActionResult, SoundDeath };

class ActionSoundPlayer {
public:
    static ActionSoundPlayer* GetInstance();

    void PlayActionSound(const INode* node, ActionSoundType kind);
    // Returns a row of the sound table; below 1: no sound.
    int soundOf(const INode* node, ActionSoundType kind);

private:
    using ActionSound = std::array<int16_t, SoundDeath + 1>;  // by kind
    ActionSoundPlayer();

    // By node id: sounds from `ActionSound.xml`, and those found in the tables so far.
    std::map<int, ActionSound> m_sounds;
};
