#include "Classes/UI/GuildBattle/ConsortiaBattleWatchFrame.h"

#include <algorithm>

#include "Classes/Logic/GuildBattle/GuildBattle.h"
#include "Classes/Logic/Object/HeroOrder.h"
#include "Classes/Logic/Player/PerAccount.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/UI/GuildBattle/ConsortiaBattleReportFrame.h"

namespace {

enum : uint32_t { TextLoot = 34604, TextNeedsPorch = 991494 };

struct ShownHints {
    bool porches = false;  // whether `TextNeedsPorch` was shown since the login
};
PerAccount<ShownHints> shownHints;

// Whether a hero who can't take part is stronger than one who does: in these battles only heroes on a Hero
// Porch fight.
bool strongerOnesStayAtHome() {
    const auto along = GetMainPlayer()->GetBattleHeroes();
    return std::ranges::any_of(GetMainPlayer()->GetHeroList(), [&](const auto& entry) {
        const Hero* hero = entry.second;
        return !hero->site && hero->fights() &&
               std::ranges::any_of(along, [=](const Hero* other) { return SortHero(hero, other); });
    });
}

}  // namespace

int ConsortiaBattleWatchFrame::storageLeft(int storage, int stars) {
    return storage - int(int64_t(storage) * guildBattleShare(stars) / 100);
}

void ConsortiaBattleWatchFrame::_initUI() {
    BattleFrame::_initUI();
    m_loot.attach(get<D_Label>("LootCanvas.LabelNum"));
}

void ConsortiaBattleWatchFrame::_setText() {
    BattleFrame::_setText();
    setText("LootCanvas.LabelLoot", TextLoot);
}

void ConsortiaBattleWatchFrame::_initData() {
    m_taken = 0;
    m_loot.set(int(playerGuildBattle->storage()));
    BattleFrame::_initData();
    if (shownHints->porches || !strongerOnesStayAtHome()) return;
    shownHints->porches = true;
    say(TextNeedsPorch);
}

void ConsortiaBattleWatchFrame::SetDamageStar(uint8_t percent, uint8_t stars) {
    BattleFrame::SetDamageStar(percent, stars);
    if (!IsShow() || stars <= m_taken) return;
    m_taken = stars;
    m_loot.runTo(storageLeft(int(playerGuildBattle->storage()), stars));
}

void ConsortiaBattleWatchFrame::RespConsortiaBattleResult(const MSG_RESP_CONSORTIA_BATTLE_RESULT& message) {
    const bool worthAReport = hasBegun();  // false if the player has left before the battle began
    SetStatus(BattleEnded);
    Close();
    if (worthAReport) ConsortiaBattleReportFrame::Instance()->ShowConsortiaBattleResult(message);
}
