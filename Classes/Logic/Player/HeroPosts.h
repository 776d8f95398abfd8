// The posts of heroes: on porches, in carved posts and in towers. With this interface the same screens work
// for the player's home and for each town that he lays out for a mode:
//
//     HeroPosts& posts = HeroPosts::now();
//     for (auto [id, hero] : posts.owner().GetHeroList()) …
//     if (canStand(posts.owner(), *hero, PorchPost, replaced)) posts.station(building, hero);
//
// Implemented in Classes/Logic/Heroes/HeroPosts.cpp.
#pragma once

#include "Classes/Logic/Player/PlayerBase.h"

class HeroPosts {
public:
    // The posts of the current game state: those at home, unless a mode has set others with `on`.
    static HeroPosts& now();
    static void on(int state, HeroPosts* posts);

    // The owner of the buildings and heroes.
    virtual PlayerBase& owner() = 0;
    // Posts a hero on a porch or in a carved post. Null removes the hero there.
    virtual void station(const Building& place, const Hero* hero) = 0;
    // Sets the heroes in a tower by their ids, three at most.
    virtual void setCrew(const Building& tower, const std::vector<uint8_t>& heroes) = 0;
    virtual void lookAt(Building& building) = 0;  // moves the camera to the building

protected:
    ~HeroPosts() = default;
};

enum HeroPost : uint8_t { PorchPost = 0, CarvedPost = 1 };
// Whether a hero may be posted on a porch or in a carved post. A hero of the same family on such a post
// prevents it, unless `replacedMark` is this family: then he is replaced. 0: no hero is replaced.
bool canStand(const PlayerBase& owner, const Hero& hero, HeroPost post, int replacedMark);
