#include "Classes/UI/Territory/TerritoryEnrollFrame.h"

#include "Classes/Data/GuildTables.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Territory/ConsortiaTerritoryMgr.h"
#include "Classes/Platform/base/NumberTexts.h"
#include "engine/base/FormatText.h"

using engine::formatText;
using TerritoryRules::WarsADay;

// A `slot` is the number of a war of the day, from 1.

namespace {

enum : uint32_t { TextEnrol = 101001, TextGuilds = 992752, TextBeginsIn = 992768, TextRunsNow = 992769 };

ConsortiaTerritoryMgr& war() { return *ConsortiaTerritoryMgr::Instance(); }
std::string slotPath(int slot) { return formatText("CheckCanvs_%d", slot); }

const ConsortiaTerritorySchedule* rowOf(int slot) {
    return territoryTables().GetTerritorySchedule(uint16_t(slot));
}

// Returns the seconds until this war begins; 0 while it lasts.
int secondsUntil(const ConsortiaTerritorySchedule& row) {
    constexpr int day = 86'400, hour = 3'600;
    const int now = int(GetMainPlayer()->GetServerTime() % day);
    const int begins = row.StartTime * hour, ends = row.EndTime * hour;
    return now >= begins && now < ends ? 0 : (begins - now + day) % day;
}

}  // namespace

void TerritoryEnrollFrame::_initUI() {
    GuildPopFrame::_initUI();
    for (int slot = 1; slot <= WarsADay; ++slot) onClick(slotPath(slot), [this, slot] { choose(slot); });
    onClick("OKCanvs", [this] {
        war().MyRequestTerritoryEnroll(m_slot);
        closeToCaller();
    });
}

void TerritoryEnrollFrame::_setText() {
    GuildPopFrame::_setText();
    SetTitle(GetTextInfo(TextEnrol));
    setText("OKCanvs.Label", TextEnrol);
    for (int slot = 1; slot <= WarsADay; ++slot)
        if (const ConsortiaTerritorySchedule* row = rowOf(slot))
            setText(slotPath(slot) + ".TimeLabel",
                    formatText("%02d:00–%02d:00", row->StartTime, row->EndTime));
}

void TerritoryEnrollFrame::_initData() {
    GuildPopFrame::_initData();
    for (int slot = 1; slot <= WarsADay; ++slot)
        setText(slotPath(slot) + ".JoinTxt",
                formatText(GetTextInfo(TextGuilds), war().time().enrolled[slot - 1]));
    showWhenWarsBegin();
    choose(m_slot);
}

void TerritoryEnrollFrame::showWhenWarsBegin() {
    for (int slot = 1; slot <= WarsADay; ++slot) {
        const ConsortiaTerritorySchedule* row = rowOf(slot);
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
    if (IsShow()) war().MyRequestTerritoryTime();
    GuildPopFrame::Close(animated);
}
