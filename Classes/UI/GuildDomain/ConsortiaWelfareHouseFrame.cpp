#include "Classes/UI/GuildDomain/ConsortiaWelfareHouseFrame.h"

#include <cmath>
#include <numbers>

#include "Classes/Data/GuildTables.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/Guild/Guild.h"
#include "Classes/Logic/GuildDomain/GuildDomain.h"
#include "Classes/Logic/Player/Player_Res.h"
#include "Classes/Net/NetCenter/GuildDomainMessages.h"
#include "Classes/Platform/base/NumberTexts.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Bag/GetRewardFrame.h"
#include "Classes/UI/Base/ListPosition.h"
#include "Classes/UI/Base/TapFor.h"
#include "Classes/UI/GuildDomain/ConsortiaWelfareHelpFrame.h"
#include "Classes/UI/GuildDomain/ConsortiaWelfareRankFrame.h"
#include "Classes/UI/GuildDomain/ConsortiaWelfareRedRecordFrame.h"
#include "Classes/Widgets/D_ListBox.h"
#include "Classes/Widgets/D_TimerImage.h"
#include "engine/base/FormatText.h"

using engine::formatText;

namespace {

enum : uint32_t {
    TextLeader = 36099,
    TextSnatch = 115007,
    TextBoxes = 115008,
    TextFor = 115010,  // the next text is for the second kind of gift
    TextFrom = 115012,
    TextWho = 115013,
    TextNoBoxes = 115014,
    TextHint = 115016,
    TextPoints = 115018,
    TextTakeBoxes = 115029,
    TextGone = 115035,
    TextNoPackets = 115044,
    TextRests = 115053,
    TextJob = 115067,
    TextNext = 115069,
    TextActive = 115070,
    TextPersonal = 115071,
    TextPay = 115074,
    TextExtra = 115076,
    TextGifts = 992510,
    TextTimeLeft = 992520,
    TextMakers = 115015,
    TextWhatCounts = 992521,
    TextMorePay = 992545
};
constexpr size_t MostBoxes = 20;

int needed(int level) {
    const DomainWelfareChestsInfo* row = guildTables().GetDomainWelfareChestsInfo(uint16_t(level));
    return row ? row->RequiredActivity : 0;
}

}  // namespace

std::string ConsortiaWelfareHouseFrame::timeLeft(int64_t seconds) {
    return seconds > 60 ? FormateTimeTrim(seconds, FormateMinutes) : FormateTime(seconds, FormateSeconds);
}

void ConsortiaWelfareHouseFrame::_initUI() {
    FormBase::_initUI();
    m_tabs.attach(this, {"CanvasTab_1", "CanvasTab_2", "CanvasTab_3"},
                  {"CanvsBox", "CanvsSnatch", "CanvsSalary"});
    m_tabs.onChoose([this](int tab) { chooseTab(tab + 1); });
    for (const char* help : {"CanvsBox.InfoCanvs.HelpImg", "CanvsSnatch.HelpImg", "CanvsSalary.HelpImg"})
        onClick(help, [this] { ConsortiaWelfareHelpFrame::Instance()->Show(this, m_tab); });
    onClick("CanvsBox.InfoCanvs.RankCanvs", [this] { ConsortiaWelfareRankFrame::Instance()->Show(this); });
    onClick("CanvsBox.InfoCanvs.BoxImg", [this] { show("CanvsBox.InfoCanvs.CanvasTip"); });
    onClick(
        "CanvsBox", [this] { show("CanvsBox.InfoCanvs.CanvasTip", false); }, Silent);
    onClick("CanvsBox.GetDomainBoxCanvs", [this] { _GetboxClick(); });
    onClick("CanvsSalary.GetSalaryCanvs", [this] { _GetSalaryClick(); });
    onClick("CanvsSalary.CanvsMeri.MeriImg", &ConsortiaWelfareHouseFrame::_IconClick, Silent);
}

void ConsortiaWelfareHouseFrame::_setText() {
    FormBase::_setText();
    for (auto [tab, text] : {std::pair{0, TextBoxes}, {1, TextGifts}, {2, TextPay}})
        m_tabs.setText(tab, text);
    const std::pair<const char*, uint32_t> texts[] = {
        {"CanvsBox.NullInfoCanvs.TipLabel", TextNoBoxes},
        {"CanvsBox.MakersCanvs.TitleLabel", TextMakers},
        {"CanvsBox.MakersCanvs.WhatLabel", TextWhatCounts},
        {"CanvsBox.MakersCanvs.NobodyLabel", TextWhatCounts},
        {"CanvsBox.InfoCanvs.CanvasTip.Label", TextHint},
        {"CanvsSnatch.PacketNullInfoCanvs.TipLabel", TextNoPackets},
        {"CanvsSalary.JobTitleLabel", TextJob},
        {"CanvsSalary.TimeTitleLabel", TextNext},
        {"CanvsSalary.GetSalaryCanvs.Label", Texts::Take},
        {"CanvsSalary.CanvsAdd.TitleLabel", TextExtra},
        {"CanvsSalary.CanvsAdd.ActiveTitleLabel", TextActive},
        {"CanvsSalary.CanvsAdd.PersonalTitleLabel", TextPersonal},
        {"CanvsSalary.CanvsAdd.WhatLabel", TextMorePay}};
    for (auto [label, text] : texts) setText(label, text);
}

void ConsortiaWelfareHouseFrame::ShowType(int tab) {
    if (!IsShow()) Show();
    if (tab) ChangeTab(tab);
}

void ConsortiaWelfareHouseFrame::_initData() {
    FormBase::_initData();
    m_tab = 0;
    m_boxes.clear();
    m_boxesKnown = false;
    m_packets.clear();
    m_salary = {};
    m_chestsToday = 0;
    m_rests = false;
    get<D_ListBox>("CanvsSnatch.GiftListBox")->RemoveAll();
    show("CanvsSnatch.PacketNullInfoCanvs");
    showGiftsWait();
    showMakers({});
    show("CanvsBox.InfoCanvs.CanvasTip", false);
    showProgress(0, 1, 0);
    showCoolDown();
    showBoxes();
    showJob();
    enable("CanvsSalary.GetSalaryCanvs");
    RequestDomainWelfareInfo();
    askForGifts();
    RequestDomainGuildSalaryInfo();
    ChangeTab(WelfareTabBoxes);
}

// Removes the town's icon for welfare once all chests and gifts are taken. Else it stays, so that the player
// remembers them.
void ConsortiaWelfareHouseFrame::reportNothingWaits() const {
    const bool gifts = std::ranges::any_of(m_packets, [this](const auto& gift) { return isFree(gift); });
    if (m_boxesKnown && m_boxes.empty() && !gifts) playerDomain->clearNews();
}

void ConsortiaWelfareHouseFrame::_doClose() {
    reportNothingWaits();
    FormBase::_doClose();
}

void ConsortiaWelfareHouseFrame::chooseTab(int tab) {
    if (tab == WelfareTabSalary && tab != m_tab) {
        if (!m_salary.open && closeWhileCounted()) return;
        RequestDomainGuildSalaryInfo();
    }
    ChangeTab(tab);
}

void ConsortiaWelfareHouseFrame::ChangeTab(int tab) {
    if (tab == m_tab || tab < WelfareTabBoxes || tab > WelfareTabSalary) return;
    m_tab = tab;
    m_tabs.select(tab - 1);
    show("CanvsBox.InfoCanvs.CanvasTip", false);
    if (tab == WelfareTabSalary) UpdateSalaryData();
}

void ConsortiaWelfareHouseFrame::showJob() {
    const MSG_RESP_CONSORTIAMYSELF& guild = Guild::record();
    const T_ConsortiaJob* title = guildTables().GetConsortiaJob(guild.contribution);
    const bool leader = guild.job == JobLeader, vice = guild.job == JobVice;
    show("CanvsSalary.JobImg", Guild::isMember() && (leader || vice || title));
    setText("CanvsSalary.JobLabel", !Guild::isMember() ? ""
                                    : leader           ? GetTextInfo(TextLeader)
                                    : vice             ? GetTextInfo(Texts::ViceLeader)
                                    : title            ? GetTextInfo(uint32_t(title->NameID))
                                                       : "");
    setPicture("CanvsSalary.JobImg", leader  ? "icon/Corps/president.png"
                                     : vice  ? "icon/Corps/vicePresident.png"
                                     : title ? title->JobImage
                                             : "");
}

void ConsortiaWelfareHouseFrame::Update(float seconds) {
    if (!IsShow()) return;
    const size_t before = m_boxes.size();
    for (DomainBoxInfo& box : m_boxes) box.seconds -= seconds;
    std::erase_if(m_boxes, [](const DomainBoxInfo& box) { return box.seconds <= 0; });
    for (auto& packet : m_packets) packet.seconds = std::max(packet.seconds - int32_t(seconds + 0.5f), 0);
    if (m_tab == WelfareTabBoxes || m_boxes.size() != before) showBoxes();
    if (m_tab == WelfareTabBoxes) showCoolDown();
    if (m_tab == WelfareTabRedPackets) showPacketTimes();
    if (m_tab == WelfareTabSalary) UpdateSalaryData();
    if (before && m_boxes.empty()) reportNothingWaits();
}

// --- Chests

void ConsortiaWelfareHouseFrame::showProgress(int progress, int level, int percent) {
    const std::string info = "CanvsBox.InfoCanvs.";
    auto* ring = get<D_TimerImage>(info + "RingImg");
    ring->setPercentage(float(percent));
    setText(info + "BoxPersentNumLabel", formatText("%d/%d", progress, needed(level)));
    setPicture(info + "BoxImg", formatText("ui/res/domain/box%d.png", std::clamp(level, 1, 3)));
    // Draws a light at the tip of the ring.
    constexpr float track = 0.86f;
    auto* light = get(info + "lightImg");
    const float angle = float(percent) / 50 * std::numbers::pi_v<float>, radius = float(ring->Width()) / 2;
    const engine::Point centre = ring->getPosition() + engine::Point{radius, float(ring->Height()) / 2};
    light->setPosition(centre.x + radius * track * std::sin(angle) - float(light->Width()) / 2,
                       centre.y + radius * track * std::cos(angle) - float(light->Height()) / 2);
}

void ConsortiaWelfareHouseFrame::showCoolDown() {
    const std::string info = "CanvsBox.InfoCanvs.";
    const int64_t left = playerDomain->chestTime();
    if (left > 0)
        m_rests = true;
    else if (std::exchange(m_rests, false))
        m_chestsToday = 0;
    show(info + "CoolingTimeLabel", left > 0);
    show(info + "BoxNumLabel", left <= 0);
    setText(info + "CoolingTimeLabel", FormateTime(left, FormateSeconds));
    setText(info + "BoxNumLabel", formatText("%d/%d", m_chestsToday, guildTables().welfareChestsMax()));
    setText(info + "BoxTitleLabel", left > 0 ? TextRests : TextPoints);
}

void ConsortiaWelfareHouseFrame::Refresh() {
    RequestDomainWelfareInfo();
    askForGifts();
    RequestDomainGuildSalaryInfo();
}

void ConsortiaWelfareHouseFrame::ShowBoxList(const MSG_RESP_DOMAIN_GUILDCHEST& m) {
    playerDomain->setChestTime(m.coolDown);
    if (!IsShow()) return;
    m_chestsToday = m.chestsToday;
    m_boxesKnown = true;
    m_boxes.clear();
    for (const DomainChest& chest : Message::entries(m.chests, m.count))
        if (std::ranges::find(m_boxes, chest.id, &DomainBoxInfo::id) == m_boxes.end())
            m_boxes.push_back({float(chest.seconds), chest.id, chest.kind});
    showProgress(m.progress, m.level, m.percent);
    showCoolDown();
    showBoxes();
    RequestDomainChestRank(0);
}

// Shows the three members who have done the most for the chests today; the ranking has all.
void ConsortiaWelfareHouseFrame::showMakers(const MSG_RESP_DOMAIN_CHEST_RANK& m) {
    constexpr int most = 3;
    if (!IsShow() || m.page) return;
    const bool anybody = m.valid && m.total > 0 && m.entries[0].value;
    show("CanvsBox.MakersCanvs.WhatLabel", anybody);
    show("CanvsBox.MakersCanvs.NobodyLabel", !anybody);
    for (int i = 0; i < most; ++i) {
        const auto& maker = m.entries[i];
        const bool helped = m.valid && i < m.total && maker.value;
        setText(formatText("CanvsBox.MakersCanvs.Name_%d", i + 1), helped ? text(maker.name) : "");
        setText(formatText("CanvsBox.MakersCanvs.Points_%d", i + 1),
                helped ? std::to_string(maker.value) : "");
    }
}

void ConsortiaWelfareHouseFrame::showBoxes() {
    std::ranges::stable_sort(m_boxes, {}, &DomainBoxInfo::seconds);
    auto* list = get<D_ListBox>("CanvsBox.BoxListBox");
    if (list->Count() != int(m_boxes.size())) buildInPlace(list, int(m_boxes.size()));
    for (size_t i = 0; i < m_boxes.size(); ++i) {
        auto* item = list->Data(int(i))->Find<D_Canvas>("ItemCanvs");
        item->SetPicture("BoxImg",
                         formatText("icon/bag/item%04d.png", 226 + std::clamp<int>(m_boxes[i].kind, 1, 3)));
        item->SetText("TimeLabel", formatText(GetTextInfo(TextTimeLeft),
                                              timeLeft(int64_t(std::ceil(m_boxes[i].seconds)))));
        onTapFor(m_boxes[i].kind, item, this, [this, kind = m_boxes[i].kind] {
            if (const auto* row = guildTables().GetDomainWelfareChestsInfo(kind))
                ShowRewardPopInfo({RewardItem, row->ItemID, 1}, this);
        });
    }
    show("CanvsBox.NullInfoCanvs", m_boxes.empty());
    setText("CanvsBox.GetDomainBoxCanvs.Label",
            m_boxes.empty() ? GetTextInfo(Texts::Take)
                            : formatText(GetTextInfo(TextTakeBoxes), int(m_boxes.size())));
    enable("CanvsBox.GetDomainBoxCanvs", !m_boxes.empty());
}

void ConsortiaWelfareHouseFrame::RespDomainBroadcast(const MSG_RESP_DOMAIN_BROADCAST& m) {
    if (!IsShow() || m.kind != m.ChestCame) return;
    showProgress(m.progress, m.level, m.percent);
    if (std::ranges::find(m_boxes, m.chest.id, &DomainBoxInfo::id) == m_boxes.end())
        m_boxes.push_back({float(m.chest.seconds), m.chest.id, m.chest.kind});
    if (m_boxes.size() > MostBoxes) m_boxes.erase(m_boxes.begin());
    showBoxes();
}

std::vector<ItemInfo> ConsortiaWelfareHouseFrame::parcels() const {
    std::map<uint8_t, uint16_t> counts;
    for (const DomainBoxInfo& box : m_boxes) ++counts[box.kind];
    std::vector<ItemInfo> items;
    for (auto [kind, count] : counts)
        if (const DomainWelfareChestsInfo* row = guildTables().GetDomainWelfareChestsInfo(kind))
            items.push_back({row->ItemID, count});
    return items;
}

// Collects all chests, if the bag has room for what is in them.
void ConsortiaWelfareHouseFrame::_GetboxClick() {
    const std::vector<ItemInfo> items = parcels();
    if (items.empty() || CItemMgr::Instance()->CheckBunchItemsIsFull(items, this)) return;
    RequestDomainGainWelfare(0, WelfareChests);
    enable("CanvsBox.GetDomainBoxCanvs", false);
}

// The town's icon is updated even if the player has closed the window meanwhile.
void ConsortiaWelfareHouseFrame::RespDomainGainWelfare(const MSG_RESP_DOMAIN_GAINWELFARE& m) {
    if (!m.result) m.kind == WelfareChests ? chestsTaken() : giftTaken(m.packet);
    if (!m.result) reportNothingWaits();
    if (IsShow()) enable("CanvsBox.GetDomainBoxCanvs", !m_boxes.empty());
}

void ConsortiaWelfareHouseFrame::chestsTaken() {
    std::vector<ItemInfo> taken = parcels();
    m_boxes.clear();
    if (!IsShow()) return;
    if (!taken.empty()) GetRewardFrame::Instance()->ShowParcels(std::move(taken));
    showBoxes();
}

void ConsortiaWelfareHouseFrame::giftTaken(uint16_t id) {
    for (auto& packet : m_packets)
        if (packet.id == id) packet.taken = 1;
    D_Canvas* row = IsShow() ? packetRow(id) : nullptr;
    if (!row) return;
    row->Enable("SnatchCanvs", false);
    row->SetText("SnatchCanvs.Label", TextGone);
    showGiftsWait();
    askForGifts();  // the new list says who has taken a share
}

// --- Gifts

// Requests the whole list again. The next page replaces the old list, even if that is incomplete.
void ConsortiaWelfareHouseFrame::askForGifts() {
    m_listBegins = true;
    RequestDomainRedPacketInfo();
}

void ConsortiaWelfareHouseFrame::ShowRedPacketList(const MSG_RESP_DOMAIN_REDPACKET& m) {
    if (!IsShow()) return;
    if (std::exchange(m_listBegins, m.last != 0)) {
        m_packets.clear();
        get<D_ListBox>("CanvsSnatch.GiftListBox")->RemoveAll();
    }
    for (const auto& packet : Message::entries(m.packets, m.count)) addRedPacket(packet);
    showGiftsWait();
    show("CanvsSnatch.PacketNullInfoCanvs", m_packets.empty());
    showPacketTimes();
    if (m.last) setText("CanvsSnatch.NumLabel", formatText("(%d/50)", int(m_packets.size())));
}

void ConsortiaWelfareHouseFrame::RespWorldServerDomainInfo() {
    if (IsShow()) askForGifts();
}

void ConsortiaWelfareHouseFrame::showGiftsWait() {
    show("CanvasTab_2.ImgRoundStone",
         std::ranges::any_of(m_packets, [this](const auto& gift) { return isFree(gift); }));
}

void ConsortiaWelfareHouseFrame::addRedPacket(const MSG_RESP_DOMAIN_REDPACKET_TEMP& packet) {
    const DomainWelfareGiftsInfo* gift = guildTables().GetDomainWelfareInfo(packet.gift);
    const bool second = gift && gift->GiftsLevel == 2;
    m_packets.push_back(packet);
    auto* row = get<D_ListBox>("CanvsSnatch.GiftListBox")->Append()->Find<D_Canvas>("ItemCanvs");
    row->setTag(packet.id);
    row->SetText("GiftTitleLabel", TextFor + second);
    row->SetPicture("BoxImg", second ? "icon/bag/item0221.png" : "icon/bag/item0222.png");
    row->SetText("NameLabel", formatText(GetTextInfo(TextFrom), text(packet.sender)));
    auto *view = row->Find<D_Canvas>("ViewCanvs"), *snatch = row->Find<D_Canvas>("SnatchCanvs");
    view->setVisible(gift && packet.shares < gift->GiftsTotal);
    view->SetText("Label", TextWho);
    view->RemoveAllEvent();
    onTap(view, this, [this, id = packet.id] { ConsortiaWelfareRedRecordFrame::Instance()->Show(this, id); });
    const bool free = isFree(packet);
    snatch->SetText("Label", free ? TextSnatch : TextGone);
    snatch->RemoveAllEvent();
    onTap(snatch, this, [id = packet.id] { RequestDomainGainWelfare(id, WelfareRedPacket); });
    row->Enable("SnatchCanvs", free);
}

D_Canvas* ConsortiaWelfareHouseFrame::packetRow(uint16_t id) const {
    auto* list = get<D_ListBox>("CanvsSnatch.GiftListBox");
    for (int i = 0; i < list->Count(); ++i)
        if (auto* row = list->Data(i)->Find<D_Canvas>("ItemCanvs"); row->getTag() == id) return row;
    return nullptr;
}

void ConsortiaWelfareHouseFrame::showPacketTimes() {
    for (const auto& packet : m_packets)
        if (D_Canvas* row = packetRow(packet.id))
            row->SetText("TimeLabel",
                         packet.seconds > 0 ? timeLeft(packet.seconds) : GetTextInfo(Texts::Over));
}
