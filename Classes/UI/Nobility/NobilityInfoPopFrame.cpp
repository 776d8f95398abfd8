#include "Classes/UI/Nobility/NobilityInfoPopFrame.h"

#include "Classes/Data/ItemTables.h"
#include "Classes/Data/RewardKinds.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Player/Player_Power.h"
#include "Classes/Logic/Player/Player_Res.h"
#include "Classes/Platform/base/PaidActions.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Base/Colors.h"
#include "Classes/UI/Base/Layers.h"
#include "Classes/UI/Base/PlaceBehind.h"
#include "Classes/UI/Common/AlertFrame.h"
#include "Classes/UI/Common/RewardCell.h"
#include "Classes/UI/Nobility/NobilityFrame.h"
#include "Classes/UI/Shop/PayAlertFrame.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_UI.h"
#include "engine/base/FormatText.h"

using namespace engine;

namespace {

constexpr const char* pages[] = {"CanvasDailyReward", "CanvasGameFeature", "CanvasGift"};
constexpr float FeatureIcon = 70, GiftIcon = 80;  // the width of the icon before a title, with its gap
enum : uint32_t { TextDaily = 34988, TextMayFind = 34647, TextTooWeak = 34990 };

}  // namespace

NobilityInfoPopFrame::NobilityInfoPopFrame() : BaseFrame("NobilityInfoPop.xml") {
    m_bCenter = true;
    m_bShade = true;
}

void NobilityInfoPopFrame::_initUI() {
    BaseFrame::_initUI();
    layout()->SetEvtPriority(AboveScreens);
    onClick(
        "ImgBkg", [this] { Close(); }, Silent);
    onClick("CanvasGift.ComfirmBtn", [this] { buy(); });
}

void NobilityInfoPopFrame::_setText() {
    BaseFrame::_setText();
    setText("TipLabel", Texts::TapOutside);
}

void NobilityInfoPopFrame::open(Page page, int rank, int feature) {
    m_page = page;
    m_rank = rank;
    m_feature = feature;
    Show();
}

void NobilityInfoPopFrame::_initData() {
    const T_NobilityInfo* rank = itemTables().GetNobilityInfo(m_rank);
    static_assert(std::size(pages) == Gift + 1);
    for (int page : {DailyReward, Feature, Gift}) show(pages[page], page == m_page);
    constexpr float belowLowPage = 130, belowHighPage = 110;
    get("TipLabel")->setPositionY(uiScaled(m_page == DailyReward ? belowLowPage : belowHighPage));
    if (!rank) return;
    switch (m_page) {
        case DailyReward: return showDaily(*rank);
        case Feature: return showFeature(*rank);
        case Gift: return showGift(*rank);
    }
}

void NobilityInfoPopFrame::showDaily(const T_NobilityInfo& rank) {
    setText("CanvasDailyReward.TitleLabel", TextDaily);
    int place = 0;
    for (auto [resource, amount] : {std::pair(Resource::Sparks, rank.Cash),
                                    {Resource::Ribbons, rank.Honor},
                                    {Resource::Keepsakes, rank.Shard}}) {
        const std::string cell = formatText("CanvasDailyReward.RewardCanvas%d.", ++place);
        setPicture(cell + "Img", GetResIco(resource));
        setText(cell + "LabelNum", std::to_string(amount));
    }
}

void NobilityInfoPopFrame::showFeature(const T_NobilityInfo& rank) {
    if (size_t(m_feature) >= rank.features.size()) return;
    const T_GameFeature& feature = rank.features[size_t(m_feature)];
    const std::string page = "CanvasGameFeature.";
    setText(page + "NameLabel", uint32_t(feature.TitleID));
    setPicture(page + "Img", feature.ComIcon);
    placeBefore(get<D_Label>(page + "NameLabel"), get(page + "Img"), FeatureIcon);
    setText(page + "ContentLabel", uint32_t(feature.Comment));
    show(page + "RewardTitle", !feature.Reward.empty());
    setText(page + "RewardTitle", TextMayFind);
    constexpr size_t pictures = 3;
    for (size_t i = 0; i < pictures; ++i) {
        const std::string picture = page + formatText("Img%d", int(i + 1));
        show(picture, i < feature.Reward.size());
        if (i < feature.Reward.size()) setPicture(picture, GetResIco(feature.Reward[i]));
    }
}

// --- The gift

void NobilityInfoPopFrame::showGift(const T_NobilityInfo& rank) {
    if (rank.package.empty()) return;
    const T_NobilityGiftPackage& gift = rank.package[0];
    constexpr size_t cells = 5;
    const size_t count = std::min(gift.goods.size(), cells);
    // The visible cells are placed in the middle of the page.
    const float gap = uiScaled(10), width = get("CanvasGift.CanvasItem1")->getContentSize().width;
    const float first =
        (get("CanvasGift")->getContentSize().width + gap * (1 - float(count)) - width * float(count)) / 2;
    for (size_t i = 0; i < cells; ++i) {
        auto* cell = get<D_Canvas>(formatText("CanvasGift.CanvasItem%d", int(i + 1)));
        cell->setVisible(i < count);
        if (i >= count) continue;
        cell->setPosition(first + float(i) * (width + gap), cell->getPosition().y);
        showReward(cell, gift.goods[i], this);
    }
    setText("CanvasGift.TitleLabel", uint32_t(gift.GiftName));
    placeBefore(get<D_Label>("CanvasGift.TitleLabel"), get("CanvasGift.ImgGift"), GiftIcon);

    show("CanvasGift.ComfirmBtn", !Player_Power::Instance()->IsNobilityGiftPurchased(m_rank));
    auto* price = get<D_Label>("CanvasGift.ComfirmBtn.NumLabel");
    price->SetText(std::to_string(gift.Price));
    price->SetColor(GetMainPlayer()->GetCredit() < gift.Price ? Red : White);
    for (const char* part : {"ImgBkg", "ProduceImage"})
        get<D_Image>(std::string("CanvasGift.ComfirmBtn.") + part)->SetGray(!hasRank());
}

bool NobilityInfoPopFrame::hasRank() const { return GetMainPlayer()->GetNobilityLevel() >= m_rank; }

void NobilityInfoPopFrame::buy() {
    const T_NobilityInfo* rank = itemTables().GetNobilityInfo(m_rank);
    if (!rank || rank->package.empty() || Player_Power::Instance()->IsNobilityGiftPurchased(m_rank))
        return Close();
    const T_NobilityGiftPackage& gift = rank->package[0];
    if (!hasRank()) return say(formatText(GetTextInfo(TextTooWeak), rank->Might));
    NobilityFrame* ranks = NobilityFrame::Instance();  // the window that is shown again afterwards
    if (GetMainPlayer()->GetCredit() < gift.Price)
        return AlertFrame::Instance()->Show(AlertNoSparks, {}, ranks);
    std::vector<ItemInfo> items;
    for (const Goods& goods : gift.goods)
        if (goods.type == RewardItem) items.push_back({uint16_t(goods.id), uint16_t(goods.amount)});
    const CItemMgr* bag = CItemMgr::Instance();
    if (const ADDITEM_ERROR full = bag->CheckAddBunchItemToBagValid(items))
        return bag->ShowAddItemErrorTip(full, ranks);
    Close();
    const int number = m_rank + 1;  // gifts count from 1
    PayAlertFrame::Instance()->DoPay(PayCredits, gift.Price, PayNobilityGift, {number}, ranks);
}
