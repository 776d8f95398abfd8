#include "Classes/UI/GuildDomain/CD_GuildDefendFrame.h"

#include <algorithm>
#include <utility>

#include "Classes/Data/DateText.h"
#include "Classes/Data/HouseKinds.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/StaticDB_Consortia.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/Guild/Guild.h"
#include "Classes/Logic/GuildDomain/ConsortiaPlayer.h"
#include "Classes/Logic/GuildDomain/GuildDomain.h"
#include "Classes/Logic/Object/Building.h"
#include "Classes/Logic/Player/FullStores.h"
#include "Classes/Logic/Player/Player_Res.h"
#include "Classes/Net/NetCenter/GuildDomainMessages.h"
#include "Classes/Net/NetCenter/GuildMessages.h"
#include "Classes/Platform/base/Interlude.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Common/InfoHelpFrame.h"
#include "Classes/UI/Common/RewardCell.h"
#include "Classes/UI/GuildDomain/CD_HeroSiteFrame.h"
#include "Classes/UI/GuildDomain/CD_MainFrame.h"
#include "Classes/UI/Interlude/InterludeFrame.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/base/FormatText.h"

using engine::formatText;

namespace {

enum : uint32_t {
    TextDaily = 31335,
    TextRanks = 31755,
    TextNoRecord = 115106,
    TextTitle = 115113,
    TextRecord = 115121,
    TextFirstPass = 115122,
    TextNotAllowed = 115126,
    TextAllPassed = 115128,
    TextTonight = 992513,
    TextLookOn = 992514,
    TextNight = 992515,
    TextLeaderStarts = 992516,
    TextEmptyPorch = 992517
};

StaticDB_Consortia& tables() { return *StaticDB_Consortia::Instance(); }

// Returns the table's row for a night; null: no such night. Nights are the levels of the defence, from 1 on.
const ConsortiaDefend* rowOf(int night) {
    return night < 1 ? nullptr : tables().defends().find(uint16_t(night));
}
int lastNight() { return int(tables().defends().size()); }
// The first night whose reward for the first victory hasn't been collected.
int firstUnpaid() { return playerDomain->defendRewardLevel() + 1; }

// Returns an empty porch if no porch has a guild hero. Null if a porch has a hero, or if there is no porch.
const Building* emptyPorch() {
    const Building* empty = nullptr;
    for (const auto& [id, house] : GetConsortiaPlayer()->GetBuildingList()) {
        if (!house->isA(HouseKind::HeroPorch)) continue;
        if (house->GetStored() > 0) return nullptr;  // a porch stores the id of its hero
        if (!empty) empty = house;
    }
    return empty;
}

// Whether the player has room for all rewards. If not, tells him what is full.
bool hasRoom(const std::vector<TypeResInfo>& rewards, FormBase* screen) {
    std::vector<ItemInfo> items;
    for (const TypeResInfo& reward : rewards) {
        if (reward.type == RewardItem) {
            items.push_back({uint16_t(reward.id), uint16_t(reward.amount)});
        } else if (IsPlayerRewardTypeResFull(reward.type, reward.amount)) {
            sayResFull(kindOfResource(reward.type));
            return false;
        }
    }
    return items.empty() || !CItemMgr::Instance()->CheckBunchItemsIsFull(items, screen);
}

}  // namespace

void CD_GuildDefendFrame::_initUI() {
    FormBase::_initUI();
    onClick("HelpCanvas", [this] { InfoHelpFrame::Instance()->Show(this, HelpGuildDefence); });
    onClick("ReporterCanvas.ImgPlay", [this] { replay(); });
    onClick("DailyCanvas.BtnGetDaily", [this] { takeDaily(); });
    onClick("FRewardCanvas.BtnGetFReward", [this] { takeFirstPass(); });
    onClick("FRewardCanvas.BtnChallenge", [this] { challenge(); });
}

void CD_GuildDefendFrame::_setText() {
    FormBase::_setText();
    SetTitle(GetTextInfo(TextTitle));
    constexpr std::pair<const char*, uint32_t> texts[] = {
        {"CanvsMain.CanvsRank.LabelTitle", TextRanks},
        {"ReporterCanvas.Title", TextRecord},
        {"ReporterCanvas.EmptyTip", TextNoRecord},
        {"ReporterCanvas.PassTitle", Texts::NightsHeld},
        {"DailyCanvas.Title", TextDaily},
        {"DailyCanvas.BtnGetDaily.Label", Texts::CollectReward},
        {"FRewardCanvas.Title", TextFirstPass},
        {"FRewardCanvas.PassAllTip", TextAllPassed},
        {"FRewardCanvas.BtnGetFReward.Label", Texts::CollectReward},
        {"FRewardCanvas.BtnChallenge.Label", Texts::Fight}};
    for (auto [label, text] : texts) setText(label, text);
}

// Requests the guild's record: the message that a night has ended may have been lost, and while a night seems
// to go on, no other can begin.
void CD_GuildDefendFrame::Show() {
    if (Guild::record().guildId < 1) return say(Texts::NeedsClub);
    RequestConsortiaMySelf();
    FormBase::Show();
}

void CD_GuildDefendFrame::ShowFrame() {
    GetConsortiaPlayer()->defence.stopReplay();
    CD_MainFrame::Instance()->Show();
    FormBase::ShowFrame();
}

void CD_GuildDefendFrame::Refresh() {
    if (IsShow()) _initData();
}

void CD_GuildDefendFrame::_initData() {
    FormBase::_initData();
    showNights();
    showReporter();
    showDaily();
    showFirstPass();
    show("CanvsMain.LabelLoading");
    constexpr int firstPage = 0;
    RequestPlayerRank(firstPage, RankGuildDefence);
}

// Shows up to three nights. The middle one is the first whose reward waits. If none waits, it is the one that
// is fought next, or the last of all nights.
void CD_GuildDefendFrame::showNights() {
    constexpr int tiles = 3, middle = 1;
    const int current = std::min({firstUnpaid(), int(Guild::record().defendLevel), lastNight()});
    for (int i = 0; i < tiles; ++i) {
        const int night = current - middle + i;
        const std::string tile = formatText("EntranceCanvas.Entrance%d", i);
        show(tile, rowOf(night));
        setText(tile + ".Num", std::to_string(night));
        get<D_Image>(tile + ".bg")->SetGray(night > current);
    }
}

// Shows the video of the guild's best night. While a night is being fought, all members can watch that one
// instead.
void CD_GuildDefendFrame::showReporter() {
    const MSG_RESP_CONSORTIAMYSELF& guild = Guild::record();
    const bool known = guild.defendRecordVideo, runs = Guild::isNightOn();
    auto* reporter = get<D_Canvas>("ReporterCanvas");
    reporter->Show("EmptyTip", !known);
    for (const char* part : {"PassTitle", "Time", "PassNum"}) reporter->Show(part, known);
    reporter->Find<D_Image>("ImgPlay")->SetGray(!known);
    reporter->Enable("ImgPlay", known);
    reporter->SetText("Title", runs ? TextTonight : TextRecord);
    if (!known) return;
    reporter->SetText("Time", runs ? GetTextInfo(TextLookOn) : dateText(uint32_t(guild.defendRecordTime)));
    reporter->SetText("PassTitle", runs ? TextNight : Texts::NightsHeld);
    reporter->SetText("PassNum", std::to_string(guild.defendRecordLevel));
}

void CD_GuildDefendFrame::showDaily() {
    const MSG_RESP_CONSORTIAMYSELF& guild = Guild::record();
    const bool waits = guild.defendReward;
    // The last night that was held, or the first night if none was.
    const int lastHeld = std::max(guild.defendLevel - 1, 1);
    const ConsortiaDefend* row = rowOf(waits ? guild.defendReward : lastHeld);
    show("DailyCanvas.ItemCanvas", row);
    if (row) showReward(get<D_Canvas>("DailyCanvas.ItemCanvas"), row->Everyday1, this);
    enable("DailyCanvas.BtnGetDaily", row && waits);
}

void CD_GuildDefendFrame::showFirstPass() {
    const MSG_RESP_CONSORTIAMYSELF& guild = Guild::record();
    const bool rewardWaits = playerDomain->firstVictoryPays();
    const bool heldAll = !rewardWaits && guild.defendLevel > lastNight();
    auto* canvas = get<D_Canvas>("FRewardCanvas");
    canvas->Show("Title", !heldAll);
    canvas->Show("PassAllTip", heldAll);
    canvas->Show("BtnGetFReward", rewardWaits);
    for (const char* part : {"BtnChallenge", "Tip"}) canvas->Show(part, !rewardWaits && !heldAll);
    showChallenge();
    const ConsortiaDefend* row = heldAll ? nullptr : rowOf(rewardWaits ? firstUnpaid() : guild.defendLevel);
    constexpr size_t cells = 2;
    for (size_t i = 0; i < cells; ++i) {
        auto* cell = canvas->Find<D_Canvas>(formatText("ItemCanvas%d", int(i)));
        const bool shown = row && i < row->Reward.size();
        cell->setVisible(shown);
        if (shown) showReward(cell, row->Reward[i], this);
    }
}

// Fills the button that begins a night, and the hint beside it. Members who may not begin one can tap the
// button, too: a message then says why nothing happens.
void CD_GuildDefendFrame::showChallenge() {
    const MSG_RESP_CONSORTIAMYSELF& guild = Guild::record();
    auto* canvas = get<D_Canvas>("FRewardCanvas");
    const int limit = tables().defendBattles, left = std::max(limit - guild.defendFights, 0);
    const bool mayBegin = Guild::HaveConsortiaAuthority(ConsortiaOpt::BeginDefence);
    canvas->SetText("BtnChallenge.Times", formatText("%d/%d", left, limit));
    canvas->Enable("BtnChallenge", left > 0 && !Guild::isNightOn());
    if (!mayBegin) canvas->Find("BtnChallenge")->SetGray(true);
    canvas->SetText("Tip", !mayBegin      ? formatText(GetTextInfo(TextLeaderStarts), text(guild.leaderName))
                           : emptyPorch() ? GetTextInfo(TextEmptyPorch)
                                          : "");
}

void CD_GuildDefendFrame::AppendItem(const MSG_RESP_RANKINFO& page) {
    if (!layout()) return;
    show("CanvsMain.LabelLoading", false);
    const auto entries = Message::entries(page.entries, page.count);
    auto* list = get<D_ListBox>("CanvsMain.ListBoxRank");
    list->Build(int(entries.size()));
    for (size_t i = 0; i < entries.size(); ++i) {
        constexpr int mostMinutes = 19;  // longer times aren't shown
        auto* row = list->Data(int(i))->Find<D_Canvas>("CanvasRankItem");
        const int milliseconds = entries[i].nightTime();
        const int tenths = milliseconds / 100, minutes = tenths / 600;
        row->SetText("LabelRankNum", placeText(page.rank(int(i))));
        row->SetText("LabelName", text(entries[i].guild));
        row->SetText("LabelRecordNum", std::to_string(entries[i].night()));
        row->Show("LabelTime", minutes <= mostMinutes);
        row->SetText("LabelTime", formatText("%02d:%02d.%01d", minutes, tenths / 10 % 60, tenths % 10));
    }
}

// --- Buttons

void CD_GuildDefendFrame::takeDaily() {
    const int night = Guild::record().defendReward;
    const ConsortiaDefend* row = rowOf(night);
    if (row && hasRoom({row->Everyday1}, this)) RequestGuildDefendGetReward(night, DefendDaily);
}

void CD_GuildDefendFrame::takeFirstPass() {
    const int night = firstUnpaid();
    const ConsortiaDefend* row = playerDomain->firstVictoryPays() ? rowOf(night) : nullptr;
    if (row && hasRoom(row->Reward, this)) RequestGuildDefendGetReward(night, DefendFirstPass);
}

void CD_GuildDefendFrame::challenge() {
    if (!Guild::HaveConsortiaAuthority(ConsortiaOpt::BeginDefence)) return say(TextNotAllowed);
    if (const Building* porch = emptyPorch(); porch && !std::exchange(m_warned, true)) {
        say(TextEmptyPorch);
        return CD_HeroSiteFrame::Instance()->Show(porch, this);
    }
    GetConsortiaPlayer()->defence.MyRequestGuildDefend(Guild::record().defendLevel);
}

void CD_GuildDefendFrame::replay() {
    if (!Guild::record().defendRecordVideo) return;
    GetConsortiaPlayer()->defence.MyRequestGuildDefendVideo(this);
    Interlude::whenCovered([this] { Close(); });
}

void CD_GuildDefendFrame::ReplayBack(bool plays) {
    InterludeFrame::Instance()->PlayEnd();
    if (plays) return;
    Close();
    say(Texts::NoReplay);
}
