#include "Classes/UI/GuildBattle/ConsortiaBattleWatchFrame.h"

#include "Classes/Logic/GuildBattle/GuildBattle.h"
#include "Classes/UI/GuildBattle/ConsortiaBattleReportFrame.h"

namespace {
constexpr uint32_t TextLoot = 34604;
}

int ConsortiaBattleWatchFrame::leftOf(int storage, int stars) {
    constexpr int64_t percentTaken[] = {0, 50, 70, 100};
    return storage - int(storage * percentTaken[std::clamp(stars, 0, 3)] / 100);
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
}

void ConsortiaBattleWatchFrame::SetDamageStar(uint8_t percent, uint8_t stars) {
    BattleFrame::SetDamageStar(percent, stars);
    if (!IsShow() || stars <= m_taken) return;
    m_taken = stars;
    m_loot.runTo(leftOf(int(playerGuildBattle->storage()), stars));
}

void ConsortiaBattleWatchFrame::RespConsortiaBattleResult(const MSG_RESP_CONSORTIA_BATTLE_RESULT& message) {
    const bool worthAReport = hasBegun();  // and he is still there
    SetStatus(BattleEnded);
    Close();
    if (worthAReport) ConsortiaBattleReportFrame::Instance()->ShowConsortiaBattleResult(message);
}
