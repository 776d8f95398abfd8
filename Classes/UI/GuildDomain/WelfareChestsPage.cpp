#include "Classes/UI/GuildDomain/WelfareChestsPage.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <numbers>

#include "Classes/Data/GuildTables.h"
#include "Classes/Data/RewardKinds.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/GuildDomain/GuildDomain.h"
#include "Classes/Logic/Player/Player_Res.h"
#include "Classes/Net/NetCenter/GuildDomainMessages.h"
#include "Classes/Platform/base/NumberTexts.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Bag/GetRewardFrame.h"
#include "Classes/UI/Base/ListPosition.h"
#include "Classes/UI/Base/TapFor.h"
#include "Classes/UI/GuildDomain/ConsortiaWelfareHouseFrame.h"
#include "Classes/UI/GuildDomain/ConsortiaWelfareRankFrame.h"
#include "Classes/Widgets/D_ListBox.h"
#include "Classes/Widgets/D_TimerImage.h"
#include "engine/base/FormatText.h"

using engine::formatText;

namespace {

enum : uint32_t {
    TextNoBoxes = 115014,
    TextMakers = 115015,
    TextHint = 115016,
    TextPoints = 115018,
    TextTakeBoxes = 115029,
    TextRests = 115053,
    TextTimeLeft = 992520,
    TextWhatCounts = 992521
};
constexpr int FirstIcon = 227;  // number of the icon for the first kind of chest

// The kinds of chests have pictures, which are numbered from 1. Other kinds get the picture with the nearest
// number.
int pictureOf(int kind) { return std::clamp<int>(kind, 1, DomainChest::Kinds); }

// Returns how much activity the next chest needs.
int neededAt(int level) {
    const DomainWelfareChestsInfo* row = guildTables().GetDomainWelfareChestsInfo(uint16_t(level));
    return row ? row->RequiredActivity : 0;
}

}  // namespace

void WelfareChestsPage::attach() {
    m_page = m_house->get<D_Canvas>("CanvsBox");
    m_info = m_page->Find<D_Canvas>("InfoCanvs");
    onTap(m_info->Find("RankCanvs"), m_house,
          [this] { ConsortiaWelfareRankFrame::Instance()->Show(m_house); });
    onTap(m_info->Find("BoxImg"), m_house, [this] { m_info->Show("CanvasTip"); });
    onTap(
        m_page, m_house, [this] { hideHint(); }, Silent);
    onTap(m_page->Find("GetDomainBoxCanvs"), m_house, [this] { _GetboxClick(); });
}

void WelfareChestsPage::setText() {
    const std::pair<const char*, uint32_t> texts[] = {{"NullInfoCanvs.TipLabel", TextNoBoxes},
                                                      {"MakersCanvs.TitleLabel", TextMakers},
                                                      {"MakersCanvs.WhatLabel", TextWhatCounts},
                                                      {"MakersCanvs.NobodyLabel", TextWhatCounts},
                                                      {"InfoCanvs.CanvasTip.Label", TextHint}};
    for (auto [label, text] : texts) m_page->SetText(label, text);
}

void WelfareChestsPage::clear() {
    m_chests.clear();
    m_known = m_rests = false;
    m_today = 0;
    showMakers({});
    hideHint();
    constexpr int progress = 0, firstLevel = 1, percent = 0;
    showProgress(progress, firstLevel, percent);
    showCoolDown();
    showChests();
}

void WelfareChestsPage::update(float seconds, bool isOpen) {
    const size_t before = m_chests.size();
    for (DomainBoxInfo& chest : m_chests) chest.seconds -= seconds;
    std::erase_if(m_chests, [](const DomainBoxInfo& chest) { return chest.seconds <= 0; });
    if (isOpen || m_chests.size() != before) showChests();
    if (isOpen) showCoolDown();
}

void WelfareChestsPage::hideHint() { m_info->Show("CanvasTip", false); }

// --- The guild's progress towards the next chest

void WelfareChestsPage::showProgress(int progress, int level, int percent) {
    auto* ring = m_info->Find<D_TimerImage>("RingImg");
    ring->setPercentage(float(percent));
    m_info->SetText("BoxPersentNumLabel", formatText("%d/%d", progress, neededAt(level)));
    m_info->SetPicture("BoxImg", formatText("ui/res/domain/box%d.png", pictureOf(level)));
    // Draws a light at the tip of the ring, which begins at the top.
    constexpr float track = 0.86f;  // distance of the light from the centre, as a part of the radius
    auto* light = m_info->Find("lightImg");
    const float angle = float(percent) / 100 * 2 * std::numbers::pi_v<float>,
                radius = float(ring->Width()) / 2;
    const engine::Point centre = ring->getPosition() + engine::Point{radius, float(ring->Height()) / 2};
    light->setPosition(centre.x + radius * track * std::sin(angle) - float(light->Width()) / 2,
                       centre.y + radius * track * std::cos(angle) - float(light->Height()) / 2);
}

void WelfareChestsPage::showCoolDown() {
    const int64_t left = playerDomain->chestTime();
    const bool hasRested = m_rests;
    m_rests = left > 0;
    if (hasRested && !m_rests) m_today = 0;  // a new day has begun
    m_info->Show("CoolingTimeLabel", m_rests);
    m_info->Show("BoxNumLabel", !m_rests);
    m_info->SetText("CoolingTimeLabel", FormateTime(left, FormateSeconds));
    m_info->SetText("BoxNumLabel", formatText("%d/%d", m_today, guildTables().welfareChestsMax()));
    m_info->SetText("BoxTitleLabel", m_rests ? TextRests : TextPoints);
}

// Shows up to three members, who have done the most for the chests today.
void WelfareChestsPage::showMakers(const MSG_RESP_DOMAIN_CHEST_RANK& m) {
    constexpr int most = 3;
    const bool isFirstPage = m.page == 0;
    if (!m_house->IsShow() || !isFirstPage) return;
    const auto hasHelped = [&m](int i) { return m.valid && i < m.total && m.entries[i].value; };
    const bool anybody = hasHelped(0);  // the first member has done the most
    auto* makers = m_page->Find<D_Canvas>("MakersCanvs");
    makers->Show("WhatLabel", anybody);
    makers->Show("NobodyLabel", !anybody);
    for (int i = 0; i < most; ++i) {
        const auto& maker = m.entries[i];
        makers->SetText(formatText("Name_%d", i + 1), hasHelped(i) ? text(maker.name) : "");
        makers->SetText(formatText("Points_%d", i + 1), hasHelped(i) ? std::to_string(maker.value) : "");
    }
}

// --- The chests

void WelfareChestsPage::ShowBoxList(const MSG_RESP_DOMAIN_GUILDCHEST& m) {
    playerDomain->setChestTime(m.coolDown);
    if (!m_house->IsShow()) return;
    m_today = m.chestsToday;
    m_known = true;
    m_chests.clear();
    for (const DomainChest& chest : Message::entries(m.chests, m.count)) add(chest);
    showProgress(m.progress, m.level, m.percent);
    showCoolDown();
    showChests();
    constexpr int firstPage = 0;
    RequestDomainChestRank(firstPage);
}

void WelfareChestsPage::RespDomainBroadcast(const MSG_RESP_DOMAIN_BROADCAST& m) {
    if (!m_house->IsShow() || m.kind != m.ChestCame) return;
    showProgress(m.progress, m.level, m.percent);
    add(m.chest);
    // Removes the chest that expires first.
    if (m_chests.size() > DomainChest::MostWaiting) m_chests.erase(m_chests.begin());
    showChests();
}

void WelfareChestsPage::add(const DomainChest& chest) {
    if (std::ranges::find(m_chests, chest.id, &DomainBoxInfo::id) == m_chests.end())
        m_chests.push_back({float(chest.seconds), chest.id, chest.kind});
}

void WelfareChestsPage::showChests() {
    std::ranges::stable_sort(m_chests, {}, &DomainBoxInfo::seconds);
    auto* list = m_page->Find<D_ListBox>("BoxListBox");
    if (list->Count() != int(m_chests.size())) buildInPlace(list, int(m_chests.size()));
    for (size_t i = 0; i < m_chests.size(); ++i) {
        const uint8_t kind = m_chests[i].kind;
        const auto left = int64_t(std::ceil(m_chests[i].seconds));
        auto* item = list->Data(int(i))->Find<D_Canvas>("ItemCanvs");
        item->SetPicture("BoxImg", formatText("icon/bag/item%04d.png", FirstIcon + pictureOf(kind) - 1));
        item->SetText("TimeLabel", formatText(GetTextInfo(TextTimeLeft), welfareTimeText(left)));
        onTapFor(kind, item, m_house, [this, kind] {
            if (const auto* row = guildTables().GetDomainWelfareChestsInfo(kind))
                ShowRewardPopInfo({.type = RewardItem, .id = row->ItemID, .amount = 1}, m_house);
        });
    }
    m_page->Show("NullInfoCanvs", m_chests.empty());
    m_page->SetText("GetDomainBoxCanvs.Label",
                    m_chests.empty() ? GetTextInfo(Texts::Take)
                                     : formatText(GetTextInfo(TextTakeBoxes), int(m_chests.size())));
    enableButton();
}

void WelfareChestsPage::enableButton() { m_page->Enable("GetDomainBoxCanvs", !m_chests.empty()); }

// --- Collecting the chests

std::vector<ItemInfo> WelfareChestsPage::parcels() const {
    std::map<uint8_t, uint16_t> counts;
    for (const DomainBoxInfo& chest : m_chests) ++counts[chest.kind];
    std::vector<ItemInfo> items;
    for (auto [kind, count] : counts)
        if (const DomainWelfareChestsInfo* row = guildTables().GetDomainWelfareChestsInfo(kind))
            items.push_back({row->ItemID, count});
    return items;
}

// Collects all chests, if the bag has room for them. They are opened afterwards.
void WelfareChestsPage::_GetboxClick() {
    const std::vector<ItemInfo> items = parcels();
    if (items.empty() || CItemMgr::Instance()->CheckBunchItemsIsFull(items, m_house)) return;
    constexpr uint16_t allChests = 0;
    RequestDomainGainWelfare(allChests, WelfareChests);
    m_page->Enable("GetDomainBoxCanvs", false);
}

void WelfareChestsPage::taken() {
    std::vector<ItemInfo> items = parcels();
    m_chests.clear();
    if (!m_house->IsShow()) return;
    if (!items.empty()) GetRewardFrame::Instance()->ShowParcels(items);
    showChests();
}
