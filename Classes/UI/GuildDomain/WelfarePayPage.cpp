#include "Classes/UI/GuildDomain/WelfarePayPage.h"

#include <string>

#include "Classes/Data/GuildTables.h"
#include "Classes/Data/ItemTables.h"
#include "Classes/Data/RewardKinds.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Guild/Guild.h"
#include "Classes/Logic/GuildDomain/GuildDomain.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Player/Player_Res.h"
#include "Classes/Net/NetCenter/GuildDomainMessages.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Common/AlertFrame.h"
#include "Classes/UI/GuildDomain/ConsortiaWelfareHouseFrame.h"
#include "Classes/Widgets/D_Canvas.h"
#include "engine/base/FormatText.h"

using engine::formatText;

namespace {

enum : uint32_t {
    TextLeader = 36099,
    TextJob = 115067,
    TextFinished = 115068,
    TextNext = 115069,
    TextActive = 115070,
    TextPersonal = 115071,
    TextPaid = 115075,
    TextExtra = 115076,
    TextMorePay = 992545
};

// Returns the resource for a currency; 0: none. In these functions, `currency` is a
// `MSG_RESP_GUILD_SALARY_INFO::Currency`.
int resourceOf(int currency) {
    using Salary = MSG_RESP_GUILD_SALARY_INFO;
    switch (Salary::Currency(currency)) {
        case Salary::Thanks: return Resource::Thanks;
        case Salary::Receipts: return Resource::Receipts;
        case Salary::Ribbons: return Resource::Ribbons;
        case Salary::Sparks: return Resource::Sparks;
    }
    return 0;
}

// Returns the table's row with the resource's name and picture; null: none.
const PlayerResInfo* infoOf(int currency) {
    return itemTables().GetPlayerResInfo(uint8_t(resourceOf(currency)));
}

std::string payText(int currency, int amount) {
    const PlayerResInfo* info = infoOf(currency);
    return std::to_string(amount) + (info ? " " + GetTextInfo(uint32_t(info->NameID)) : "");
}

// Whether the player would have more of the currency than he can have.
bool overflows(int currency, int64_t amount) {
    const Player* player = GetMainPlayer();
    switch (resourceOf(currency)) {
        case Resource::Thanks: return player->GetMeritWealth() + amount > MostThanks;
        case Resource::Receipts: return player->GetConsumptiveScore() + amount > MostReceipts;
        case Resource::Ribbons: return int64_t(player->GetHonorPoint()) + amount > MostRibbons;
        default: return false;
    }
}

struct JobTitle {
    std::string name, picture;
};
// The player's office in the guild, or else his title for donations. Empty if he has neither.
JobTitle jobTitle() {
    const MSG_RESP_CONSORTIAMYSELF& guild = Guild::record();
    if (!Guild::isMember()) return {};
    if (guild.job == JobLeader) return {GetTextInfo(TextLeader), "icon/Corps/president.png"};
    if (guild.job == JobVice) return {GetTextInfo(Texts::ViceLeader), "icon/Corps/vicePresident.png"};
    const T_ConsortiaJob* title = guildTables().GetConsortiaJob(guild.contribution);
    return title ? JobTitle{GetTextInfo(uint32_t(title->NameID)), title->JobImage} : JobTitle{};
}

}  // namespace

void WelfarePayPage::attach() {
    m_page = m_house->get<D_Canvas>("CanvsSalary");
    onTap(m_page->Find("GetSalaryCanvs"), m_house, [this] { _GetSalaryClick(); });
}

void WelfarePayPage::setText() {
    const std::pair<const char*, uint32_t> texts[] = {{"JobTitleLabel", TextJob},
                                                      {"TimeTitleLabel", TextNext},
                                                      {"GetSalaryCanvs.Label", Texts::Take},
                                                      {"CanvsAdd.TitleLabel", TextExtra},
                                                      {"CanvsAdd.ActiveTitleLabel", TextActive},
                                                      {"CanvsAdd.PersonalTitleLabel", TextPersonal},
                                                      {"CanvsAdd.WhatLabel", TextMorePay}};
    for (auto [label, text] : texts) m_page->SetText(label, text);
}

void WelfarePayPage::clear() {
    m_salary = {};
    showJob();
    m_page->Enable("GetSalaryCanvs");
}

void WelfarePayPage::showJob() {
    const JobTitle job = jobTitle();
    m_page->Show("JobImg", !job.picture.empty());
    m_page->SetText("JobLabel", job.name);
    m_page->SetPicture("JobImg", job.picture);
}

bool WelfarePayPage::closeWhileCounted() {
    constexpr int day = 86'400, hour = 3'600;  // seconds
    const int left = hour - int(GetMainPlayer()->GetServerTime() % day);
    if (left <= 0) return false;
    m_house->Close();
    AlertFrame::Instance()->Show(AlertPayStillCounted, std::vector<int64_t>{left});
    return true;
}

void WelfarePayPage::UpdateSalaryData() {
    const bool finished = m_salary.open && m_salary.finished,
               waits = m_salary.open && m_salary.amount && !finished;
    const int64_t left = playerDomain->salaryTime();
    m_page->SetText("NewMemberTipLabel", finished ? GetTextInfo(TextFinished) : "");
    m_page->Show("CanvsMeri", !finished);
    m_page->Show("GetSalaryCanvs", waits);
    m_page->Show("TimeTitleLabel", m_salary.open && !waits && !finished && left > 0);
    if (waits || finished) {
        m_page->SetText("TimeLabel", "");
        return SetReward(m_salary.reward, m_salary.amount);
    }
    SetReward(m_salary.nextReward, m_salary.nextAmount);
    if (m_salary.open && left > 0) return m_page->SetText("TimeLabel", welfareTimeText(left));
    m_page->SetText("TimeLabel", Texts::NotJustYet);
    // The time has run out. In the first hour of the day, the next pay isn't known yet.
    const bool wasOpen = m_salary.open;
    m_salary.open = 0;
    if (wasOpen) closeWhileCounted();
}

void WelfarePayPage::SetReward(int currency, int amount) {
    const PlayerResInfo* info = infoOf(currency);
    m_page->Find("CanvsMeri.MeriImg")->setTag(resourceOf(currency));
    m_page->Show("CanvsMeri.MeriImg", info);
    if (info) m_page->SetPicture("CanvsMeri.MeriImg", info->Icon);
    m_page->SetText("CanvsMeri.MeriLabel", std::to_string(amount));
}

void WelfarePayPage::RespGuildSalaryInfo(const MSG_RESP_GUILD_SALARY_INFO& m) {
    m_salary = m;
    if (!m_house->IsShow()) return;
    m_page->Enable("GetSalaryCanvs");  // works again, even if the server hasn't answered the last tap
    const bool waits = m.amount != 0;
    m_page->SetText("CanvsAdd.ActiveLabel", formatText("%d%%", waits ? m.activePercentNow : m.activePercent));
    m_page->SetText("CanvsAdd.PersonalLabel",
                    formatText("%d%%", waits ? m.personalPercentNow : m.personalPercent));
    m_house->markTab(WelfareTabSalary, waits);
    if (m_house->tab() == WelfareTabSalary) UpdateSalaryData();
}

void WelfarePayPage::_GetSalaryClick() {
    if (overflows(m_salary.reward, m_salary.amount)) return say(Texts::StoresFull);
    m_page->Enable("GetSalaryCanvs", false);
    RequestDomainGuildSalaryReward();
}

void WelfarePayPage::RespGuildSalaryReward(bool done) {
    if (m_house->IsShow()) m_page->Enable("GetSalaryCanvs");
    if (!done) return;
    std::string message = GetTextInfo(TextPaid);
    if (m_salary.amount) message += " +" + payText(m_salary.reward, m_salary.amount);
    say(message);
    RequestDomainGuildSalaryInfo();
}
