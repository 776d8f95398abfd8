#include "Classes/UI/Common/ItemCanvas.h"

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

constexpr const char* noItem = "icon/bag/item0000.png";

constexpr const char* qualities[] = {"default", "green", "blue", "purple", "org"};
int known(int quality) { return quality >= 1 && quality <= 4 ? quality : 0; }

std::string picture(const char* kind, int number) { return kind + std::to_string(number) + ".png"; }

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
    std::string in = folder();
    m_labelBk = Find<D_Image>(in + "LabelBk");
    m_quality = Find<D_Image>(in + "Quality");
    m_icon = Find<D_Image>(in + "ImgIcon");
    m_number = Find<D_Label>(in + "LabelNum");
    m_posyIcon = Find<D_Image>(in + "PosyIcon");
    m_levelImage = Find<D_Image>(in + "LvlImg");
    m_positionImage = Find<D_Image>(in + "PosImg");
    m_level = Find<D_Label>(in + "LvlLabel");
}

void ItemSlot::hideAll() {
    D_Canvas* canvas = this;
    if (!folder().empty()) canvas = Find<D_Canvas>(folder().substr(0, folder().size() - 1));
    for (D_Control* control : canvas->controls()) control->setVisible(false);
}

void ItemSlot::showQuality(int quality, bool visible) {
    quality = known(quality);
    m_labelBk->SetImage(ImgFile, std::string("ui/res/bag/") + qualities[quality] + "_labelbk.png");
    m_quality->setVisible(visible && quality);
    if (quality)
        m_quality->SetImage(ImgFile, std::string("ui/res/bag/") + qualities[quality] + "_quality.png");
}

void ItemSlot::showIcon(const std::string& file, bool visible) {
    m_icon->SetImage(ImgFile, file);
    m_icon->setVisible(visible);
}

void ItemSlot::showGear(const T_EquipmentLvlInfo& gear, bool inscription, bool visible) {
    m_posyIcon->SetImage(ImgFile, picture("icon/Posy/", gear.Icon));
    m_posyIcon->setVisible(visible);
    m_levelImage->SetGray(false);  // `SetImage` does this for other pictures, but this one isn't set again
    m_levelImage->setVisible(visible);
    m_level->SetText(std::to_string(gear.Lvl));
    m_level->setVisible(visible);
    if (inscription) m_positionImage->SetImage(ImgFile, picture("ui/res/hero/posy_pos_", gear.Position));
    m_positionImage->setVisible(visible && inscription);
}

void ItemSlot::gray(std::initializer_list<D_Image*> images, bool on) {
    for (D_Image* image : images) image->SetGray(on);
}

std::string ItemSlot::emptyIcon(const T_ItemInfo* item) const {
    return item && item->GroupType == InscriptionGroup ? "icon/Posy/000.png" : noItem;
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
        showEmpty(item);
        return;
    }
    CItemMgr* bag = CItemMgr::Instance();
    showQuality(item->Quality, flags & Quality);
    if (!gear) {
        showIcon(item->IconPath, flags & Icon);
        showCount(bag->GetItemNumByID(id));
        return;
    }
    bool inscription = item->GroupType == InscriptionGroup;
    showGear(*gear, inscription, flags & Icon);
    m_runeGround->setVisible(!inscription);
    showCount(inscription ? bag->GetItemNumByID(id) : bag->GetRunesNumByID(id));
}

void D_ItemCanvas::showEmpty(const T_ItemInfo* item) {
    showIcon(emptyIcon(item), !item || m_flags & Icon);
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
    const bool isInscription = item->GroupType == InscriptionGroup;
    const T_EquipmentLvlInfo* gear = isInscription ? gearTables().GetEquipmentLvlInfo(good.id) : nullptr;
    const bool sold = good.bought && flags & Price;

    if (isInscription && !gear) {
        showIcon(emptyIcon(item), flags & Icon);
        gray({m_icon}, sold);
    } else if (gear) {
        showQuality(item->Quality, flags & Quality);
        showGear(*gear, isInscription, flags & Icon);
        gray({m_quality}, false);
        gray({m_posyIcon, m_levelImage, m_positionImage}, sold);
    } else {
        showQuality(item->Quality, flags & Quality);
        showIcon(item->IconPath, flags & Icon);
        gray({m_icon, m_quality}, sold);
    }
    const T_Goods_Info* info = playerItemShops->GetGoodsDBInfo(shop, good.id);
    m_count->SetText(std::to_string(info ? info->count : 1));
    m_count->setVisible(flags & Quality);
    showPrice(good.id, good.bought);
}

void D_ShopItemCanvas::showPrice(uint16_t id, bool bought) {
    bool visible = m_flags & Price;
    m_number->setVisible(visible);
    m_labelBk->SetImage(ImgFile, "ui/res/bag/default_labelbk.png");  // a price has no quality
    m_labelBk->setVisible(visible);
    m_coin->SetImage(ImgFile,
                     m_shop == PropsShop ? "ui/res/itemshop/exploit.png" : "ui/res/best3/best3money.png");
    m_coin->setVisible(visible && !bought);
    if (bought) {
        m_number->SetBmpFont("font_2.fnt");
        m_number->SetColor(White);
        m_number->SetTextId(TextSold);
        return;
    }
    const T_Goods_Info* info = playerItemShops->GetGoodsDBInfo(m_shop, id);
    int price = info ? info->count * info->price : 0;
    int purse = m_shop == PropsShop ? int(GetMainPlayer()->GetMeritWealth())
                                    : int(GetMainPlayer()->GetConsumptiveScore());
    m_number->SetBmpFont(purse < price ? "font_1.fnt" : "font_2.fnt");
    m_number->SetColor(enoughColor(purse >= price));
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
    bool inscription = item->GroupType == InscriptionGroup;
    if (const auto* gear = gearTables().GetConsumeItemInfo(id)) {
        showGear(*gear, inscription, true);
        if (!inscription) Find("ItemCanvs.RunesBkg")->setVisible(true);
    } else {
        m_posyIcon->SetImage(ImgFile, "icon/Posy/000.png");
        m_posyIcon->setVisible(true);
    }
}

D_Control* D_RewardItemCanvas::Clone() { return cloneSlot(this); }
D_Control* D_WishingItemCanvas::Clone() { return cloneSlot(this); }
