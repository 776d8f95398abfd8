#include "Classes/Logic/Player/HeroPosts.h"

#include <map>

#include "Classes/Data/Heroes.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/Object/Building.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Net/NetCenter/HeroesMessages.h"

namespace {

constexpr uint8_t OnlySlot = 1;  // of a Carved Post

// The posts in the player's own town. The server decides on each change.
struct AtHome final : HeroPosts {
    PlayerBase& owner() override { return *GetMainPlayer(); }
    void station(const Building& place, const Hero* hero) override {
        if (place.isA(HouseKind::HeroPorch))
            GetMainPlayer()->SetHeroBase(place, hero);
        else
            GetMainPlayer()->SetHeroTotemBase(place, hero, OnlySlot);
    }
    void setCrew(const Building& tower, const std::vector<uint8_t>& heroes) override {
        RequestBuildingBindHero(uint16_t(tower.GetID()), heroes);
    }
    void lookAt(Building& building) override { GetMainPlayer()->MoveNodeByBuilding(&building); }
};

// The posts of modes, by game state.
std::map<int, HeroPosts*>& modes() {
    static std::map<int, HeroPosts*> modes;
    return modes;
}

}  // namespace

HeroPosts& HeroPosts::now() {
    static AtHome home;
    const auto mode = modes().find(GameLogic::Instance()->GetState());
    return mode == modes().end() ? home : *mode->second;
}

void HeroPosts::on(int state, HeroPosts* posts) { modes()[state] = posts; }

bool canStand(const PlayerBase& owner, const Hero& hero, HeroPost post, int replacedMark) {
    const T_HeroInfo* row = hero.GetHeroInfo();
    if (!row || row->UnFight) return false;
    const auto hasThisPost = [=](const Hero& h) { return post == PorchPost ? h.site : h.totem; };
    const bool hasOtherPost = (post == PorchPost ? hero.totem : hero.site) || hero.tower;
    // Refuses the hero if his family already has such a post, unless `replacedMark` is this family; and if he
    // has a post of another kind. The first hero in the list to whom one of these rules applies decides.
    for (const auto& [id, other] : owner.GetHeroList()) {
        const int mark = other->GetHeroInfo() ? other->GetHeroInfo()->Mark : 0;
        if (mark == row->Mark && hasThisPost(*other)) return mark == replacedMark;
        if (other == &hero && hasOtherPost) return false;
    }
    return true;
}
