#include "Classes/UI/Common/ItemCanvas.h"

#include <iterator>

#include "Classes/Data/GearTables.h"
#include "Classes/Data/ItemFiles.h"
#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/ItemTables.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/Bag/ItemShops.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/UI/Base/Colors.h"
#include "Classes/Widgets/D_CustomCache.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"

using namespace engine;

namespace {

enum : uint32_t { TextSold = 42076 };

// For items and inscriptions without a picture.
constexpr const char *noItem = "icon/bag/item0000.png", *noInscription = "icon/Posy/000.png";

// The names in the files of frames, by `T_ItemInfo::Quality`. The first one is for items without a quality.
constexpr const char* qualities[] = {"default", "green", "blue", "purple", "org"};

std::string numbered(const char* file, int number) { return file + std::to_string(number) + ".png"; }

// Whether the item is an inscription or a rune: its slot shows a level in place of a plain icon.
bool isGear(const T_ItemInfo& item) {
    return item.GroupType == InscriptionGroup || item.GroupType == RuneGroup;
}

// Makes a copy with the class of the original.
template <class T>
T* cloneSlot(T* slot) {
    auto* copy = makeControl<T>(slot->getContentSize().width, slot->getContentSize().height, slot->GetFile());
    copy->cloneChildren(slot);
    copy->AttributeClone(slot);
    return copy;
}

template <class T>
D_Custom* createSlot(float width, float height, const std::string& file) {
    return makeControl<T>(width, height, file);
}

const D_CustomCache::Register registrations[] = {
    {"ItemCanvas.xml", createSlot<D_ItemCanvas>},
    {"ShopItemCanvas.xml", createSlot<D_ShopItemCanvas>},
    {"BazaarItem.xml", createSlot<D_ShopItemCanvas>},
    {"RewardItemCanvas.xml", createSlot<D_RewardItemCanvas>},
    {"WishingItemCanvas.xml", createSlot<D_WishingItemCanvas>},
};

}  // namespace

// --- Functions of all slots

void ItemSlot::InitUI() {
    if (m_ready) return;
    m_ready = true;
    _initUI();
    hideAll();
}

void ItemSlot::_initUI() {
    D_Canvas* canvas = holder();
    m_labelBk = canvas->Find<D_Image>("LabelBk");
    m_quality = canvas->Find<D_Image>("Quality");
    m_icon = canvas->Find<D_Image>("ImgIcon");
    m_number = canvas->Find<D_Label>("LabelNum");
    m_posyIcon = canvas->Find<D_Image>("PosyIcon");
    m_levelImage = canvas->Find<D_Image>("LvlImg");
    m_positionImage = canvas->Find<D_Image>("PosImg");
    m_level = canvas->Find<D_Label>("LvlLabel");
}

void ItemSlot::hideAll() {
    for (D_Control* control : holder()->controls()) control->setVisible(false);
}

void ItemSlot::showQuality(int quality, bool visible) {
    const bool hasFrame = quality >= 1 && quality < int(std::size(qualities));
    const std::string files = std::string("ui/res/bag/") + qualities[hasFrame ? quality : 0];
    m_labelBk->SetImage(ImgFile, files + "_labelbk.png");
    m_quality->setVisible(visible && hasFrame);
    if (hasFrame) m_quality->SetImage(ImgFile, files + "_quality.png");
}

void ItemSlot::showIcon(const std::string& file, bool visible) {
    m_icon->SetImage(ImgFile, file);
    m_icon->setVisible(visible);
}

void ItemSlot::showGear(const T_ItemInfo& item, const T_EquipmentLvlInfo& gear, bool visible) {
    const bool isInscription = item.GroupType == InscriptionGroup;
    m_posyIcon->SetImage(ImgFile, numbered("icon/Posy/", gear.Icon));
    m_posyIcon->setVisible(visible);
    m_levelImage->SetGray(false);  // `SetImage` does this for other pictures, but this one isn't set again
    m_levelImage->setVisible(visible);
    m_level->SetText(std::to_string(gear.Lvl));
    m_level->setVisible(visible);
    if (isInscription) m_positionImage->SetImage(ImgFile, numbered("ui/res/hero/posy_pos_", gear.Position));
    m_positionImage->setVisible(visible && isInscription);
}

void ItemSlot::gray(std::initializer_list<D_Image*> images, bool on) {
    for (D_Image* image : images) image->SetGray(on);
}

// --- Owned items

void D_ItemCanvas::_initUI() {
    ItemSlot::_initUI();
    m_select = Find("SelectBk");
    m_runeGround = Find("RunesBkg");
}

void D_ItemCanvas::SetInvisible() {
    InitUI();
    hideAll();
    m_flags = 0;
}

void D_ItemCanvas::ClearItemInfo() {
    SetInvisible();
    m_id = 0;
}

void D_ItemCanvas::SetSelect(bool selected) {
    InitUI();
    m_select->setVisible(selected);
}

void D_ItemCanvas::SetIcon(const std::string& file) {
    InitUI();
    if (!file.empty()) m_icon->SetImage(ImgFile, file);
}

void D_ItemCanvas::SetGray(bool on) {
    InitUI();
    if (m_id) gray({m_quality, m_icon, m_posyIcon, m_levelImage, m_positionImage}, on);
}

void D_ItemCanvas::showCount(int count) {
    m_number->SetText(std::to_string(count));
    m_number->setVisible(m_flags & Count);
    m_labelBk->setVisible(m_flags & Count);
}

void D_ItemCanvas::SetItem(uint16_t id, int flags) {
    InitUI();
    if (!id) {
        ClearItemInfo();
        return;
    }
    m_id = id;
    m_flags = flags;
    hideAll();
    const T_ItemInfo* item = itemTables().GetItemDBInfo(id);
    const T_EquipmentLvlInfo* gear = item && isGear(*item) ? gearTables().GetConsumeItemInfo(id) : nullptr;
    if (!item || (isGear(*item) && !gear)) {
        showIncomplete(item);
        return;
    }
    CItemMgr* bag = CItemMgr::Instance();
    showQuality(item->Quality, flags & Quality);
    if (!gear) {
        showIcon(item->IconPath, flags & Icon);
        showCount(bag->GetItemNumByID(id));
        return;
    }
    const bool isInscription = item->GroupType == InscriptionGroup;
    showGear(*item, *gear, flags & Icon);
    m_runeGround->setVisible(!isInscription);
    showCount(isInscription ? bag->GetItemNumByID(id) : bag->GetRunesNumByID(id));
}

void D_ItemCanvas::showIncomplete(const T_ItemInfo* item) {
    const bool isInscription = item && item->GroupType == InscriptionGroup;
    showIcon(isInscription ? noInscription : noItem, !item || m_flags & Icon);
    if (item) showCount(CItemMgr::Instance()->GetItemNumByID(m_id));
}

D_Control* D_ItemCanvas::Clone() { return cloneSlot(this); }

// --- Shop goods

void D_ShopItemCanvas::_initUI() {
    ItemSlot::_initUI();
    m_coin = Find<D_Image>("ImgCoin");
    m_count = Find<D_Label>("LabelCount");
}

void D_ShopItemCanvas::SetItemIndex(int shop, int index, int flags) {
    InitUI();
    hideAll();
    m_shop = shop;
    const auto* goods = playerItemShops->GetShopItems(shop);
    if (!goods || index < 0 || index >= int(goods->size())) {
        m_flags = 0;
        return;
    }
    m_flags = flags;
    const ShopItem& good = (*goods)[index];
    const T_ItemInfo* item = itemTables().GetItemDBInfo(good.id);
    if (!item) return;
    const bool isSold = good.bought && flags & Price;
    if (item->GroupType != InscriptionGroup) {
        showQuality(item->Quality, flags & Quality);
        showIcon(item->IconPath, flags & Icon);
        gray({m_icon, m_quality}, isSold);
    } else if (const T_EquipmentLvlInfo* inscription = gearTables().GetEquipmentLvlInfo(good.id)) {
        showQuality(item->Quality, flags & Quality);
        showGear(*item, *inscription, flags & Icon);
        gray({m_posyIcon, m_levelImage, m_positionImage}, isSold);
    } else {
        showIcon(noInscription, flags & Icon);
        gray({m_icon}, isSold);
    }
    const T_Goods_Info* offer = playerItemShops->GetGoodsDBInfo(shop, good.id);
    m_count->SetText(std::to_string(offer ? offer->count : 1));
    m_count->setVisible(flags & Quality);  // the count has no flag of its own
    showPrice(offer ? offer->count * offer->price : 0, good.bought);
}

void D_ShopItemCanvas::showPrice(int price, bool isBought) {
    const bool isVisible = m_flags & Price, takesThanks = m_shop == PropsShop;
    m_number->setVisible(isVisible);
    m_labelBk->SetImage(ImgFile, "ui/res/bag/default_labelbk.png");  // a price has no quality
    m_labelBk->setVisible(isVisible);
    m_coin->SetImage(ImgFile, takesThanks ? "ui/res/itemshop/exploit.png" : "ui/res/best3/best3money.png");
    m_coin->setVisible(isVisible && !isBought);
    if (isBought) {
        m_number->SetBmpFont("font_2.fnt");
        m_number->SetColor(White);
        m_number->SetTextId(TextSold);
        return;
    }
    const int balance =
        takesThanks ? GetMainPlayer()->GetMeritWealth() : int(GetMainPlayer()->GetConsumptiveScore());
    m_number->SetBmpFont(balance < price ? "font_1.fnt" : "font_2.fnt");
    m_number->SetColor(enoughColor(balance >= price));
    m_number->SetText(std::to_string(price));
}

D_Control* D_ShopItemCanvas::Clone() { return cloneSlot(this); }

// --- Rewards

void D_RewardItemCanvas::SetItem(uint16_t id) {
    InitUI();
    hideAll();
    const T_ItemInfo* item = itemTables().GetItemDBInfo(id);
    if (!item) {
        showIcon(noItem, true);
        return;
    }
    showQuality(item->Quality, true);
    if (!isGear(*item)) {
        showIcon(item->IconPath, true);
        return;
    }
    if (const T_EquipmentLvlInfo* gear = gearTables().GetConsumeItemInfo(id)) {
        showGear(*item, *gear, true);
        if (item->GroupType == RuneGroup) holder()->Find("RunesBkg")->setVisible(true);
    } else {
        m_posyIcon->SetImage(ImgFile, noInscription);
        m_posyIcon->setVisible(true);
    }
}

D_Canvas* D_RewardItemCanvas::holder() { return Find<D_Canvas>("ItemCanvs"); }
D_Control* D_RewardItemCanvas::Clone() { return cloneSlot(this); }
D_Control* D_WishingItemCanvas::Clone() { return cloneSlot(this); }
