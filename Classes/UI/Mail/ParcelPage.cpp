#include "Classes/UI/Mail/ParcelPage.h"

#include <utility>

#include "Classes/Data/DateText.h"
#include "Classes/Data/RewardKinds.h"
#include "Classes/Data/SharedRules.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Mail/Mail.h"
#include "Classes/Net/NetCenter/MailMessages.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Common/RewardCell.h"
#include "Classes/UI/Mail/EmailFrame.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/base/FormatText.h"

using engine::formatText;

namespace {

enum : uint32_t {
    TextKeptUntil = 34242,
    TextThanksFromShop = 34258,
    TextEarned = 34561,
    TextNoParcels = 34746,
    TextTakeAllHint = 34914,
    TextTakeAll = 34916,
    TextTeamDungeon = 40020
};

// What is in a parcel. Of several resources only the first is shown.
Goods contentOf(const MSG_RESP_GOODSEMAILINFO_TEMP& mail) {
    using Parcel = MSG_RESP_GOODSEMAILINFO_TEMP;
    switch (Parcel::Kind(mail.kind)) {
        case Parcel::Item: return {RewardItem, mail.goodsId(), mail.count()};
        case Parcel::HeroItself: return {RewardHero, mail.goodsId(), 1};
        case Parcel::HeroChips: return {RewardHeroSoul, mail.goodsId(), mail.count()};
        case Parcel::Pet: return {RewardPet, mail.goodsId(), mail.count()};
        case Parcel::Resources:
            if (const Goods resource = mail.resource(); resource.type) return resource;
            return {RewardMoney, 0, 0};  // an empty parcel is listed, too, so that it can be taken
    }
    return {};
}

// Returns the text of a parcel. An item's comment can be the number of one of the game's own texts.
std::string commentOf(const MSG_RESP_GOODSEMAILINFO_TEMP& mail) {
    constexpr uint32_t reasons[] = {TextThanksFromShop, TextEarned, TextTeamDungeon};
    const auto number = uint8_t(mail.comment[0]);  // from 1
    if (mail.kind == MSG_RESP_GOODSEMAILINFO_TEMP::Item && number >= 1 && number <= std::size(reasons))
        return GetTextInfo(reasons[number - 1]);
    return text(mail.comment);
}

}  // namespace

void ParcelPage::attach(EmailFrame* frame) {
    m_frame = frame;
    m_tab = frame->get<D_Canvas>("CanvasTab_3");
    m_page = frame->get<D_Canvas>("GoodsCanvas.CanvasMain");
    m_list = m_page->Find<D_ListBox>("GoodsListBox");
    onTap(m_page->Find("GetGoodsAllCanvs.GetGoodsAllBtn"), frame, [] { RequestAuto_EmailGoods(); });
}

void ParcelPage::setText() {
    m_page->SetText("TipLabel.Label", TextNoParcels);
    m_page->SetText("GetGoodsAllCanvs.GetAllTipLabel", TextTakeAllHint);
    m_page->SetText("GetGoodsAllCanvs.GetGoodsAllBtn.Label", TextTakeAll);
    rebuild();
}

bool ParcelPage::load() {
    if (std::exchange(m_loaded, true)) return false;
    if (playerMail->parcelCount() > 0) RequestGoodsEmailInfo();
    return true;
}

void ParcelPage::reset() {
    if (std::exchange(m_loaded, false)) m_list->RemoveAll();
}

void ParcelPage::showCount() {
    const int count = playerMail->parcelCount();
    m_tab->SetText("Label_1", formatText("%d/%d", count, Mail::MostParcels));
    m_page->Show("TipLabel", count < 1);
    m_page->Show("GetGoodsAllCanvs", count > 0);
}

void ParcelPage::rebuild() {
    m_list->RemoveAll();
    for (const auto& [id, mail] : playerMail->parcels()) add(mail);
    showCount();
}

int ParcelPage::rowOf(int32_t parcel) const {
    for (int row = 0; m_list && row < m_list->Count(); ++row)
        if (m_list->Data(row)->getTag() == parcel) return row;
    return -1;
}

void ParcelPage::fly(int32_t parcel) {
    const auto mail = playerMail->parcels().find(parcel);
    const int row = rowOf(parcel);
    if (!m_frame || !m_frame->IsShow() || row < 0 || mail == playerMail->parcels().end()) return;
    m_flights.take(m_frame, {{m_list->Data(row)->Find("ItemCanvas.Reward"), contentOf(mail->second)}});
}

void ParcelPage::remove(int32_t parcel) {
    if (const int row = rowOf(parcel); row >= 0) m_list->Remove(row);
    showCount();
}

void ParcelPage::add(const MSG_RESP_GOODSEMAILINFO_TEMP& mail) {
    const Goods content = contentOf(mail);
    if (!content.type) return;  // of a kind that this version of the game doesn't know
    D_Canvas* row = m_list->Append();
    row->setTag(mail.id);
    auto* item = row->Find<D_Canvas>("ItemCanvas");
    item->SetText("RewardCanvs.Label", Texts::Take);
    onTap(item->Find("RewardCanvs"), m_frame, [id = mail.id] { RequestEmailGoods(id); });
    item->SetText("LabelComment", commentOf(mail));
    item->SetText("TimeLabel",
                  formatText(GetTextInfo(TextKeptUntil), dateText(time_t(mail.time) + ParcelsKeptFor)));
    showReward(item->Find<D_Canvas>("Reward"), content, m_frame);
}
