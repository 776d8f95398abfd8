// The welfare house's page about pay, which members get for what they have done for the guild.
#include "Classes/Data/ItemTables.h"
#include "Classes/Data/RewardKinds.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/GuildDomain/GuildDomain.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Net/NetCenter/GuildDomainMessages.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Common/AlertFrame.h"
#include "Classes/UI/GuildDomain/ConsortiaWelfareHouseFrame.h"
#include "engine/base/FormatText.h"

using engine::formatText;

namespace {

constexpr uint32_t TextFinished = 115068, TextPaid = 115075;
// The resource in which a member is paid, by the server's index.
constexpr int Kinds[] = {0, Resource::Thanks, Resource::Receipts, Resource::Ribbons, Resource::Sparks};

int kindOfPay(int index) { return index >= 0 && index < int(std::size(Kinds)) ? Kinds[index] : 0; }

std::string payText(int index, int amount) {
    const PlayerResInfo* info = itemTables().GetPlayerResInfo(uint8_t(kindOfPay(index)));
    return std::to_string(amount) + (info ? " " + GetTextInfo(uint32_t(info->NameID)) : "");
}

bool overflows(int index, int64_t amount) {
    constexpr int64_t mostThanks = 5'000'000, mostReceipts = 10'000'000, mostRibbons = 50'000'000;
    const Player* player = GetMainPlayer();
    switch (kindOfPay(index)) {
        case Resource::Thanks: return player->GetMeritWealth() + amount > mostThanks;
        case Resource::Receipts: return player->GetConsumptiveScore() + amount > mostReceipts;
        case Resource::Ribbons: return int64_t(player->GetHonorPoint()) + amount > mostRibbons;
        default: return false;
    }
}

}  // namespace

// In the first hour of the day, the pay is still being computed: then this closes the window, tells the
// player, and returns true.
bool ConsortiaWelfareHouseFrame::closeWhileCounted() {
    constexpr int day = 86'400, hour = 3'600;
    const int left = hour - int(GetMainPlayer()->GetServerTime() % day);
    if (left <= 0) return false;
    Close();
    AlertFrame::Instance()->Show(AlertPayStillCounted, std::vector<int64_t>{left});
    return true;
}

void ConsortiaWelfareHouseFrame::UpdateSalaryData() {
    const std::string pay = "CanvsSalary.";
    const bool finished = m_salary.open && m_salary.finished,
               waits = m_salary.open && m_salary.amount && !finished;
    const int64_t left = playerDomain->salaryTime();
    setText(pay + "NewMemberTipLabel", finished ? GetTextInfo(TextFinished) : "");
    show(pay + "CanvsMeri", !finished);
    show(pay + "GetSalaryCanvs", waits);
    show(pay + "TimeTitleLabel", m_salary.open && !waits && !finished && left > 0);
    if (waits || finished) {
        setText(pay + "TimeLabel", "");
        return SetReward(m_salary.reward, m_salary.amount);
    }
    SetReward(m_salary.nextReward, m_salary.nextAmount);
    if (m_salary.open && left > 0) return setText(pay + "TimeLabel", timeLeft(left));
    setText(pay + "TimeLabel", Texts::NotJustYet);
    if (std::exchange(m_salary.open, uint8_t(0))) closeWhileCounted();
}

void ConsortiaWelfareHouseFrame::SetReward(int index, int amount) {
    const int kind = kindOfPay(index);
    const PlayerResInfo* info = itemTables().GetPlayerResInfo(uint8_t(kind));
    get("CanvsSalary.CanvsMeri.MeriImg")->setTag(kind);
    show("CanvsSalary.CanvsMeri.MeriImg", info);
    if (info) setPicture("CanvsSalary.CanvsMeri.MeriImg", info->Icon);
    setText("CanvsSalary.CanvsMeri.MeriLabel", std::to_string(amount));
}

void ConsortiaWelfareHouseFrame::RespGuildSalaryInfo(const MSG_RESP_GUILD_SALARY_INFO& m) {
    m_salary = m;
    if (!IsShow()) return;
    enable("CanvsSalary.GetSalaryCanvs");  // works again, even if the server hasn't answered the last tap
    const bool now = m.amount != 0;
    setText("CanvsSalary.CanvsAdd.ActiveLabel",
            formatText("%d%%", now ? m.activePercentNow : m.activePercent));
    setText("CanvsSalary.CanvsAdd.PersonalLabel",
            formatText("%d%%", now ? m.personalPercentNow : m.personalPercent));
    show("CanvasTab_3.ImgRoundStone", now);
    if (m_tab == WelfareTabSalary) UpdateSalaryData();
}

void ConsortiaWelfareHouseFrame::_GetSalaryClick() {
    if (overflows(m_salary.reward, m_salary.amount)) return say(Texts::StoresFull);
    enable("CanvsSalary.GetSalaryCanvs", false);
    RequestDomainGuildSalaryReward();
}

void ConsortiaWelfareHouseFrame::RespGuildSalaryReward(bool done) {
    if (IsShow()) enable("CanvsSalary.GetSalaryCanvs");
    if (!done) return;
    // Requests the next pay, which the page shows from now on.
    say(GetTextInfo(TextPaid) +
        (m_salary.amount ? " +" + payText(m_salary.reward, m_salary.amount) : std::string()));
    RequestDomainGuildSalaryInfo();
}
