// What is heard of a blow: before it, when it is struck, when it is felt, and when somebody falls by it.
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
    // The number in the sound table; below 1 for silence.
    int soundOf(const INode* node, ActionSoundType kind);

private:
    using ActionSound = std::array<int16_t, 4>;  // by kind
    ActionSoundPlayer();

    // By figure: described ones, and those found in the tables.
    std::map<int, ActionSound> m_sounds;
};
