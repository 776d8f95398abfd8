// The guide to the world boss.
#include <algorithm>
#include <iterator>

#include "Classes/Logic/Player/Player_Power.h"
#include "Classes/Logic/WorldBoss/WorldBossMgr.h"
#include "Classes/Platform/base/City.h"
#include "Classes/UI/Guide/GuideSteps.h"

using namespace guide;

namespace {

enum : uint32_t { TextBossAwake = 45298, TextFourWaysToHelp = 45299 };

// Whether the player has already taken part in an event, or needs no guides at all.
bool knowsWorldBoss() {
    if (isExperienced()) return true;
    const WorldBossMgr& boss = *WorldBossMgr::Instance();
    const MSG_RESP_WORLDBOSS_SELF& own = boss.self();
    const auto hasAny = [](const auto& values) {
        return std::any_of(std::begin(values), std::end(values), [](auto value) { return value != 0; });
    };
    return boss.IsSelfInit() &&
           (own.lastLegionDamage || own.legionDamage || own.leaderDamage || own.lastScore || own.score ||
            own.donation || hasAny(own.rank) || hasAny(own.donated));
}

void addWorldBossGuide() {
    add({.guide = Guide::WorldBoss,
         .steps = {after(openAttackMenu, say(TextBossAwake, "GameFrame", City::WorldBossEntry, WithHand)),
                   // The text is shown over the boss, so that all four entrances stay visible.
                   {.act = open("WorldBossFrame"), .text = TextFourWaysToHelp, .panel = GuidePanel::Left}},
         .begins =
             [] {
                 if (!isQuietCity()) return GuideBegin::Later;
                 if (knowsWorldBoss()) return GuideBegin::Learned;
                 return nowIf(WorldBossMgr::Instance()->isOpen() &&
                              Player_Power::Instance()->IsFeatureOpen(FeatureWorldBoss));
             },
         .onlyOnce = true});
}

}  // namespace

void InstallWorldBossGuide() { addWorldBossGuide(); }
