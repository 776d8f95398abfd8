#include "Classes/UI/Territory/TerritoryEnrollFrame.h"

#include "Classes/Data/GuildTables.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Territory/ConsortiaTerritoryMgr.h"
#include "Classes/Platform/base/NumberTexts.h"
#include "engine/base/FormatText.h"

using engine::formatText;

namespace {
constexpr uint32_t TextEnrol = 101001, TextGuilds = 992752, TextBeginsIn = 992768, TextRunsNow = 992769;
using TerritoryRules::WarsADay;
std::string slotPath(int slot) { return formatText("CheckCanvs_%d", slot); }

// Returns the seconds until the war at this hour begins; 0 while it lasts.
int secondsUntil(const ConsortiaTerritorySchedule& hour) {
    constexpr int day = 86'400, anHour = 3'600;
    const int time = int(GetMainPlayer()->GetServerTime() % day);
    if (time >= hour.StartTime * anHour && time < hour.EndTime * anHour) return 0;
    return (hour.StartTime * anHour - time + day) % day;
}
}  // namespace

void TerritoryEnrollFrame::_initUI() {
    GuildPopFrame::_initUI();
    for (int slot = 1; slot <= WarsADay; ++slot) onClick(slotPath(slot), [this, slot] { choose(slot); });
    onClick("OKCanvs", [this] {
        ConsortiaTerritoryMgr::Instance()->MyRequestTerritoryEnroll(m_slot);
        closeToCaller();
    });
}

void TerritoryEnrollFrame::_setText() {
    GuildPopFrame::_setText();
    SetTitle(GetTextInfo(TextEnrol));
    setText("OKCanvs.Label", TextEnrol);
    for (int slot = 1; slot <= WarsADay; ++slot)
        if (const ConsortiaTerritorySchedule* row = territoryTables().GetTerritorySchedule(uint16_t(slot)))
            setText(slotPath(slot) + ".TimeLabel",
                    formatText("%02d:00–%02d:00", row->StartTime, row->EndTime));
}

void TerritoryEnrollFrame::_initData() {
    GuildPopFrame::_initData();
    for (int slot = 1; slot <= WarsADay; ++slot)
        setText(slotPath(slot) + ".JoinTxt",
                formatText(GetTextInfo(TextGuilds),
                           ConsortiaTerritoryMgr::Instance()->time().enrolled[slot - 1]));
    showWhen();
    choose(m_slot);
}

void TerritoryEnrollFrame::showWhen() {
    for (int slot = 1; slot <= WarsADay; ++slot) {
        const ConsortiaTerritorySchedule* row = territoryTables().GetTerritorySchedule(uint16_t(slot));
        const int seconds = row ? secondsUntil(*row) : 0;
        setText(slotPath(slot) + ".WhenLabel",
                seconds ? formatText(GetTextInfo(TextBeginsIn), FormateTimeTrim(seconds, FormateMinutes))
                        : GetTextInfo(TextRunsNow));
    }
}

void TerritoryEnrollFrame::choose(int chosen) {
    m_slot = chosen;
    for (int slot = 1; slot <= WarsADay; ++slot) show(slotPath(slot) + ".ImgChk", slot == m_slot);
}

void TerritoryEnrollFrame::Close(bool animated) {
    if (IsShow()) ConsortiaTerritoryMgr::Instance()->MyRequestTerritoryTime();
    GuildPopFrame::Close(animated);
}
