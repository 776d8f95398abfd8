// Where heroes stand guard: on porches, in carved posts and in towers. The same screens serve the player's
// home and every town that he lays out for a mode:
//
//     HeroPosts& posts = HeroPosts::now();
//     for (auto [id, hero] : posts.owner().GetHeroList()) …
//     if (canStand(posts.owner(), *hero, PorchPost, replaced)) posts.station(building, hero);
#pragma once

#include "Classes/Logic/Player/PlayerBase.h"

class HeroPosts {
public:
    // Those of the present game state: at home, unless the mode has said otherwise.
    static HeroPosts& now();
    static void on(int state, HeroPosts* posts);

    // Whose buildings and heroes they are.
    virtual PlayerBase& owner() = 0;
    // On a porch or in a carved post; null: nobody.
    virtual void station(const Building& place, const Hero* hero) = 0;
    // In a tower: three at most.
    virtual void setCrew(const Building& tower, const std::vector<uint8_t>& heroes) = 0;
    virtual void lookAt(Building& building) = 0;

protected:
    ~HeroPosts() = default;
};

enum HeroPost { PorchPost = 0, CarvedPost = 1 };
// Another one of his family on such a place is in the way, unless it is he who makes room: the replaced mark.
bool canStand(const PlayerBase& owner, const Hero& hero, HeroPost post, int replacedMark);
