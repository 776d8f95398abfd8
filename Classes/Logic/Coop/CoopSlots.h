// What the player can send in a battle of two players: the heroes on four slots, and a spell. When one of
// these heroes dies, the next one gets his slot. The server has to confirm each hero and spell.
#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <vector>

class CoopSlots {
public:
    static constexpr int None = -1;       // no hero, or no slot
    static constexpr int Heroes = 4;      // the slots for heroes have the numbers 0 to 3
    static constexpr int Spell = Heroes;  // number of the spell's slot

    struct HeroSlot {
        enum State : uint8_t {
            Free,
            Sent,  // not confirmed yet
            OnField,
            Dead
        };
        int id = None;  // id of the hero
        State state = Free;
        int expires =
            0;  // in `Sent`: the frame in which the answer counts as lost, and the slot is free again
    };
    struct SpellSlot {
        enum State : uint8_t { Free, Sent, Pauses };
        int id = 0;  // id of the spell; 0: none
        State state = Free;
        int freeAt = 0;  // the frame in which the spell can be cast again
    };

    CoopSlots() = default;
    // Begins a battle. `heroes`: in the order in which they get slots.
    CoopSlots(std::vector<int> heroes, int spell);
    void beginRound();       // the frames count from 0 again
    bool update(int frame);  // called in each frame; returns whether a slot is free again

    // --- Sending
    int chosen() const { return m_chosen; }  // the slot that the next tap on the map sends
    void choose(int slot);                   // does nothing if the slot is empty, or not free
    int send(int frame);                     // sends the chosen slot, and returns the id of its hero or spell
    void freeUnconfirmed();                  // called at the end of a round

    // --- Answers of the server, and deaths
    void enter(int hero);   // the hero has entered the battle
    void cast(int freeAt);  // the spell was cast; `freeAt`: as in `SpellSlot`
    int replace(int hero);  // the hero has died; returns the hero who gets his slot, or `None`

    const HeroSlot& hero(int slot) const { return m_heroes[size_t(slot)]; }
    const SpellSlot& spell() const { return m_spell; }
    int pauseLeft() const { return m_spell.freeAt - m_frame; }  // frames until the spell can be cast again
    const std::vector<int>& waiting() const { return m_waiting; }
    bool areAllDead() const;  // false if there were too few heroes to send any

private:
    int takeNext();  // removes the first hero from `m_waiting`, and returns him; `None` if none waits
    bool canSend(int slot) const;
    void chooseNext(int after);  // chooses a hero who can be sent, from the slots after this one

    std::array<HeroSlot, Heroes> m_heroes;
    SpellSlot m_spell;
    std::vector<int> m_waiting;  // heroes who haven't had a slot yet; the next one is first
    int m_chosen = None;
    int m_frame = 0;  // the latest frame of this round
};
