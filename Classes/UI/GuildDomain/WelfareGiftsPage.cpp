#include "Classes/UI/GuildDomain/WelfareGiftsPage.h"

#include <algorithm>
#include <utility>

#include "Classes/Data/GuildTables.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Net/NetCenter/GuildDomainMessages.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/GuildDomain/ConsortiaWelfareHouseFrame.h"
#include "Classes/UI/GuildDomain/ConsortiaWelfareRedRecordFrame.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/base/FormatText.h"

using engine::formatText;

namespace {

enum : uint32_t {
    TextTakeOne = 115007,
    TextSmall = 115010,
    TextFine = 115011,
    TextFrom = 115012,
    TextWho = 115013,
    TextTaken = 115035,
    TextNoPackets = 115044
};
constexpr int MostGifts = 50;      // the limit that the label shows behind the number of gifts
constexpr uint16_t FineGifts = 2;  // `DomainWelfareGiftsInfo::GiftsLevel` of the finer gifts

}  // namespace

void WelfareGiftsPage::attach() {
    m_page = m_house->get<D_Canvas>("CanvsSnatch");
    m_list = m_page->Find<D_ListBox>("GiftListBox");
}

void WelfareGiftsPage::setText() { m_page->SetText("PacketNullInfoCanvs.TipLabel", TextNoPackets); }

void WelfareGiftsPage::clear() {
    m_gifts.clear();
    m_list->RemoveAll();
    m_page->Show("PacketNullInfoCanvs");
    markTab();
}

// The next message replaces the old list, even if that is incomplete.
void WelfareGiftsPage::ask() {
    m_listBegins = true;
    RequestDomainRedPacketInfo();
}

void WelfareGiftsPage::ShowRedPacketList(const MSG_RESP_DOMAIN_REDPACKET& m) {
    if (!m_house->IsShow()) return;
    const bool begins = std::exchange(m_listBegins, m.last != 0);
    if (begins) {
        m_gifts.clear();
        m_list->RemoveAll();
    }
    for (const Gift& gift : Message::entries(m.packets, m.count)) add(gift);
    markTab();
    m_page->Show("PacketNullInfoCanvs", m_gifts.empty());
    showTimes();
    if (m.last) m_page->SetText("NumLabel", formatText("(%d/%d)", int(m_gifts.size()), MostGifts));
}

void WelfareGiftsPage::add(const Gift& gift) {
    const DomainWelfareGiftsInfo* kind = guildTables().GetDomainWelfareInfo(gift.gift);
    const bool fine = kind && kind->GiftsLevel == FineGifts;
    m_gifts.push_back(gift);
    auto* row = m_list->Append()->Find<D_Canvas>("ItemCanvs");
    row->setTag(gift.id);
    row->SetText("GiftTitleLabel", fine ? TextFine : TextSmall);
    row->SetPicture("BoxImg", fine ? "icon/bag/item0221.png" : "icon/bag/item0222.png");
    row->SetText("NameLabel", formatText(GetTextInfo(TextFrom), text(gift.sender)));
    auto* takersButton = row->Find<D_Canvas>("ViewCanvs");
    const bool hasTakers = kind && gift.shares < kind->GiftsTotal;
    takersButton->setVisible(hasTakers);
    takersButton->SetText("Label", TextWho);
    takersButton->RemoveAllEvent();
    onTap(takersButton, m_house,
          [this, id = gift.id] { ConsortiaWelfareRedRecordFrame::Instance()->Show(m_house, id); });
    auto* takeButton = row->Find<D_Canvas>("SnatchCanvs");
    takeButton->SetText("Label", waits(gift) ? TextTakeOne : TextTaken);
    takeButton->RemoveAllEvent();
    onTap(takeButton, m_house, [id = gift.id] { RequestDomainGainWelfare(id, WelfareRedPacket); });
    row->Enable("SnatchCanvs", waits(gift));
}

void WelfareGiftsPage::taken(uint16_t id) {
    for (Gift& gift : m_gifts)
        if (gift.id == id) gift.taken = 1;
    D_Canvas* row = m_house->IsShow() ? rowOf(id) : nullptr;
    if (!row) return;
    row->Enable("SnatchCanvs", false);
    row->SetText("SnatchCanvs.Label", TextTaken);
    markTab();
    ask();  // the new list has the number of shares that are left
}

bool WelfareGiftsPage::anyWaits() const { return std::ranges::any_of(m_gifts, waits); }

void WelfareGiftsPage::markTab() { m_house->markTab(WelfareTabRedPackets, anyWaits()); }

D_Canvas* WelfareGiftsPage::rowOf(uint16_t gift) const {
    for (int i = 0; i < m_list->Count(); ++i)
        if (auto* row = m_list->Data(i)->Find<D_Canvas>("ItemCanvs"); row->getTag() == gift) return row;
    return nullptr;
}

void WelfareGiftsPage::update(float seconds, bool isOpen) {
    const auto passed = int32_t(seconds + 0.5f);  // rounded
    for (Gift& gift : m_gifts) gift.seconds = std::max(gift.seconds - passed, 0);
    if (isOpen) showTimes();
}

void WelfareGiftsPage::showTimes() {
    for (const Gift& gift : m_gifts)
        if (D_Canvas* row = rowOf(gift.id))
            row->SetText("TimeLabel",
                         gift.seconds > 0 ? welfareTimeText(gift.seconds) : GetTextInfo(Texts::Over));
}
