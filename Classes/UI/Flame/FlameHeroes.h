// The page of the flame's window on which the player chooses a hero who steals from another guild's flame, or
// who stops a thief.
#pragma once

#include <functional>

#include "Classes/Logic/Flame/Flame.h"
#include "Classes/UI/Flame/FlamePages.h"
#include "Classes/UI/Heroes/HeroPicker.h"

class FlameHeroesPage : public FlamePage {
public:
    void openToSteal(uint32_t guildId);
    void openToStop(const FlameThief& thief);

    void attach(FlameFrame* frame) override;
    void setText() override;
    void open() override;
    void refresh() override;  // shows how many tries the player has
    void update(int seconds) override;

    void freeHeroesCame();        // called when the server has sent the free heroes and the tries
    void ReflashFlameFreeHero();  // updates the list of heroes who can be sent

    // --- Only while the player wants to steal
    void RespFlameGrabHero(const MSG_RESP_FLAME_GRAB_HERO& m);  // lists heroes on their way to the guild
    void ReflashSelGrabHero() { m_errand.request(); }           // requests this list again

private:
    struct Errand {
        const char* canvas;  // the part of the page that is only for this errand
        uint32_t button;     // text id
        const Flame::Tries& (Flame::*tries)() const;
        std::function<void()> request;  // requests the heroes who can be sent
        std::function<void(uint32_t hero)> send;
    };
    void openFor(E_FlameFrameTab page, Errand errand);
    void showTravellers();
    void moveTravellers(int seconds);
    void showThief(const FlameThief& thief);
    void choose(uint32_t hero);  // chooses the hero to send; 0: none

    Errand m_errand;                          // what the hero is sent for
    HeroList m_heroes;                        // heroes who can be sent
    bool m_isKnown = false;                   // whether the server has sent the free heroes and the tries
    uint32_t m_chosen = 0;                    // id of the hero whom the player sends; 0: none yet
    MSG_RESP_FLAME_GRAB_HERO m_travellers{};  // heroes on their way to the guild from which the player steals
};
