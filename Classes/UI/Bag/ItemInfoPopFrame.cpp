#include "Classes/UI/Bag/ItemInfoPopFrame.h"

#include "Classes/Data/StaticDB.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Common/ItemCanvas.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/base/FormatText.h"

using engine::formatText;

namespace {

constexpr int AboveScreens = -3;  // priority
constexpr size_t InRow = 5;
enum : uint32_t {
    TextTitle = 42063,
    TextOwned = 36109,
    TextClose = 34788,
    TextContents = 34787,
    TextOneOf = 34936
};

const T_Gift* openGift(uint16_t id) {
    const T_ItemInfo* item = CItemMgr::GetItemDBInfo(id);
    const T_Gift* gift = item && item->GiftId ? GetGiftInfo(item->GiftId) : nullptr;
    return gift && gift->Openbag ? gift : nullptr;
}

}  // namespace

ItemInfoPopFrame::ItemInfoPopFrame() : BaseFrame("ItemInfoPop.xml") { m_bCenter = true; }

void ItemInfoPopFrame::_initUI() {
    BaseFrame::_initUI();
    layout()->SetEvtPriority(AboveScreens);
    find(m_info, "CanvasInfo");
    find(m_contents, "CanvasList");
    find(m_list, "CanvasList.ListBox");
    onClick("ImgBkg", &ItemInfoPopFrame::_awayClick, Silent);
    onClick("CanvasInfo.ViewCanvs", &ItemInfoPopFrame::_viewClick, Silent);
}

void ItemInfoPopFrame::_setText() {
    BaseFrame::_setText();
    layout()->Find<D_Label>("TextCanvas.TitleLabel")->SetText(GetTextInfo(TextTitle));
    layout()->Find<D_Label>("TextCanvas.TipLabel")->SetText(GetTextInfo(TextClose));
    m_info->Find<D_Label>("SumLabel")->SetText(GetTextInfo(TextOwned));
}

void ItemInfoPopFrame::Show(int kind, uint16_t item, int number, const std::vector<int32_t>&) {
    if (!CItemMgr::GetItemDBInfo(item)) return;
    m_item = item;
    BaseFrame::Show();
    playBounce(layout()->GetRoot());
    const T_Gift* gift = kind == ItemInfoGift ? openGift(item) : nullptr;
    if (!gift) return showItem(item, number);
    showList(rewardsOf(*gift));
    m_contents->Find<D_Label>("TipLabel")
        ->SetText(GetTextInfo(gift->Tiptype == 1 ? TextOneOf : TextContents));
}

void ItemInfoPopFrame::Show(const std::vector<Reward>& rewards) {
    BaseFrame::Show();
    playBounce(layout()->GetRoot());
    showList(rewards);
    m_contents->Find<D_Label>("TipLabel")->SetText(GetTextInfo(TextContents));
}

void ItemInfoPopFrame::showItem(uint16_t id, int number) {
    m_info->setVisible(true);
    m_contents->setVisible(false);
    const T_ItemInfo* item = CItemMgr::GetItemDBInfo(id);
    m_info->Find<D_ItemCanvas>("CanvasItem")->SetItem(id, D_ItemCanvas::Icon | D_ItemCanvas::Quality);
    auto text = [this](const char* label, const std::string& value) {
        m_info->Find<D_Label>(label)->SetText(value);
    };
    text("NumLabel_1", number >= 1 ? "x" + std::to_string(number) : "");
    text("NameLabel", GetTextInfo(uint32_t(item->NameId)));
    text("NumLabel_2", formatText("%d/%d", CItemMgr::Instance()->GetItemNumByID(id), item->StackNum));
    text("ContentLabel", CItemMgr::GetItemDesc(id, 1));
    m_info->Find("ViewCanvs")->setVisible(openGift(id) != nullptr);
}

void ItemInfoPopFrame::showList(const std::vector<Reward>& rewards) {
    m_info->setVisible(false);
    m_contents->setVisible(true);
    m_list->Build(int((rewards.size() + InRow - 1) / InRow));
    for (size_t i = 0; i < size_t(m_list->Count()) * InRow; ++i) {
        const std::string name = formatText("ListRow.CanvasItem_%d", int(i % InRow) + 1);
        auto* cell = m_list->Data(int(i / InRow))->Find<D_Canvas>(name);
        cell->setVisible(i < rewards.size());
        if (i < rewards.size()) showReward(cell, rewards[i]);
    }
}

void ItemInfoPopFrame::_viewClick(D_Control*) {
    if (const T_Gift* gift = openGift(m_item)) showList(rewardsOf(*gift));
}
