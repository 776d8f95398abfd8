// The part of `BagFrame` that shows the selected item, sells it and uses it.
#include "Classes/Data/GearTables.h"
#include "Classes/Data/HouseKinds.h"
#include "Classes/Data/ItemFiles.h"
#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/ItemTables.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/Bag/FunctionHelp.h"
#include "Classes/Logic/Bag/ItemGifts.h"
#include "Classes/Logic/Bag/ItemSale.h"
#include "Classes/Logic/Bag/ItemUse.h"
#include "Classes/Logic/Festivals/PlayerFestival.h"
#include "Classes/Logic/Player/Player_Res.h"
#include "Classes/Logic/SoulArms/Player_SoulArms.h"
#include "Classes/Logic/Town/MissingHouse.h"
#include "Classes/Platform/base/NumberTexts.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Shortcuts.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Bag/BagFrame.h"
#include "Classes/UI/Bag/ItemInfoPopFrame.h"
#include "Classes/UI/Common/AlertFrame.h"
#include "Classes/UI/Common/ItemCanvas.h"
#include "Classes/UI/Heroes/HeroTalentRefreshFrame.h"
#include "Classes/UI/Login/CreateRoleFrame.h"
#include "Classes/UI/Runes/ComposeHeroPosyFrame.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "engine/base/FormatText.h"

using engine::formatText;

namespace {

enum : uint32_t {
    TextMeltLines = 44413,
    TextNeedsHeirloom = 117784,
    TextHurryHouse = 990893,
    TextWaitsInBag = 990894
};

// Returns the text that explains why the button of an item is grey; 0: the button isn't grey.
uint32_t whyNotHere(const T_ItemInfo& item) {
    if (item.GroupType == InscriptionGroup || item.shop_unsing_limit == UsedInBag) return 0;
    if (item.shop_unsing_limit == NoBagButton)
        return item.ItemType == HourglassKind ? TextHurryHouse : TextWaitsInBag;
    const bool isOver = item.ItemType == FestivalKind && !playerFestivals->IsFestivalItemValid(item.Id);
    return isOver ? Texts::Over : 0;
}

// Returns what a line of a verse adds to a hero, or what any other item is good for.
std::string descriptionOf(const T_ItemInfo& item) {
    const T_EquipmentLvlInfo* line =
        item.GroupType == InscriptionGroup ? gearTables().GetEquipmentLvlInfo(item.Id) : nullptr;
    if (!line) return GetItemDesc(item.Id, 1);
    return nameAndGain(GetTextInfo(Texts::Damage), amountText(line->Attack)) + "\n" +
           nameAndGain(GetTextInfo(Texts::HitPoints), amountText(line->Hp));
}

}  // namespace

void BagFrame::showDetails() {
    const T_ItemInfo* item = itemTables().GetItemDBInfo(m_selected);
    const bool isOwned = item && CItemMgr::Instance()->GetItemNumByID(m_selected);
    m_details->setVisible(isOwned);
    if (!isOwned) return;
    m_details->Find<D_ItemCanvas>("CanvasItem")->SetItem(m_selected);
    m_details->SetText("NameLabel", GetTextInfo(uint32_t(item->NameId)));
    m_details->SetText("ContentLabel", descriptionOf(*item));
    m_details->SetText("Content2Label", item->TextId2 ? GetTextInfo(uint32_t(item->TextId2)) : "");
    m_details->SetText("LimitLabel", formatText(GetTextInfo(Texts::YouCanCarry), item->StackNum));

    const int resource = resourceOfSale(*item);
    const bool sells = item->SellValue > 0 && resource;
    for (const char* part : {"SellBtn", "CoinImg", "SellNumLabel"}) m_details->Show(part, sells);
    m_details->SetText("SellNumLabel", std::to_string(item->SellValue));
    auto* coin = m_details->Find<D_Image>("CoinImg");
    if (sells) coin->SetImage(GetResIco(resource));
    coin->setTag(resource);  // a tap explains it

    const T_Gift* gift = giftIn(*item);
    const bool isInscription = item->GroupType == InscriptionGroup;
    m_details->Show("ViewCanvs", (gift && gift->Openbag) || isInscription);
    auto* button = m_details->Find<D_Canvas>("GoBtn");
    button->Find<D_Label>("Label")->SetTextId(isInscription ? uint32_t(TextMeltLines) : Texts::Use);
    button->Find<D_Image>("ImgBkg")->SetGray(whyNotHere(*item) != 0);
}

void BagFrame::_viewClick(D_Control*) {
    SetPopFrame(ItemInfoPopFrame::Instance());
    ItemInfoPopFrame::Instance()->Show(ItemInfoGift, m_selected);
}

void BagFrame::_sellClick(D_Control*) { m_amount.sell(m_selected); }

void BagFrame::_goClick(D_Control*) {
    const T_ItemInfo* item = itemTables().GetItemDBInfo(m_selected);
    if (!item || !CItemMgr::Instance()->GetItemNumByID(m_selected)) return;
    if (const uint32_t why = whyNotHere(*item)) return say(why);
    if (item->shop_unsing_limit == UsedInBag) return use(*item);
    if (item->GroupType == InscriptionGroup)
        return Screens::show("ComposeHeroPosyFrame", {.tab = ComposeTabMelting});
    const bool isSkin = item->ItemType >= FirstSkinKind && item->ItemType <= LastSkinKind;
    Shortcuts::go(From::Bag, item->ItemType, {.id = isSkin ? item->Data : 0}, this);
}

void BagFrame::use(const T_ItemInfo& item) {
    if (int error = playerItemUse->CheckUseItemValid(item.Id))
        return playerItemUse->AlertUseItemError(error, this);
    if (item.ItemType == PolishKind) {
        const Player_SoulArms& heirlooms = *Player_SoulArms::Instance();
        if (!heirlooms.IsSoulArmsHallBuilding()) return say(whyNoHouse(Houses::Smithy));
        if (!heirlooms.hasFinished()) return say(TextNeedsHeirloom);
    }
    if (item.ItemType == TalentKind && HeroTalentRefreshFrame::Instance()->hasDrawnGood())
        return AlertFrame::Instance()->Show(AlertTeaForGoodTalent, std::vector<int64_t>{item.Id}, this);
    if (item.ItemType == NamePlateKind) {
        Close();
        CreateRoleFrame::Instance()->Show();
        return CreateRoleFrame::Instance()->UpadatePlayerName();
    }
    if (playerItemUse->CheckBatchUseItem(item.Id) >= 1) return m_amount.use(item.Id);
    if (CItemMgr::Instance()->GetItemNumByID(item.Id) > 1 && playerItemGifts->IsBatchOpenGift(item.Id))
        return m_amount.openGifts(item.Id);
    FunctionHelp::WantToDo(HelpUseItem, item.Id, this);
}
