// Slots that show an item: in the bag, a shop, a reward. Layouts place them as custom controls by their file
// name.
#pragma once

#include <cstdint>
#include <initializer_list>
#include <string>

#include "Classes/Widgets/D_Custom.h"

class D_Image;
class D_Label;
struct T_ItemInfo;
struct T_EquipmentLvlInfo;

// What most slots share: frame, icon, the marks of inscriptions and runes.
class ItemSlot : public D_Custom {
public:
    using D_Custom::D_Custom;

protected:
    // Looks the controls up and hides them, at the first use.
    void InitUI();
    virtual void _initUI();
    // The canvas that contains the slot's controls.
    virtual D_Canvas* holder() { return this; }

    void hideAll();
    void showQuality(int quality, bool visible);  // the frame in the colour of the item's quality
    void showIcon(const std::string& file, bool visible);
    // Shows the icon and level of an inscription or rune, and its place in a verse.
    void showGear(const T_ItemInfo& item, const T_EquipmentLvlInfo& gear, bool visible);
    // Makes pictures grey. Call it after `SetImage`, which ends the grey.
    void gray(std::initializer_list<D_Image*> images, bool on);

    D_Image *m_quality = nullptr, *m_icon = nullptr;
    D_Label* m_number = nullptr;   // a count or a price
    D_Image* m_labelBk = nullptr;  // behind the number
    // These are only used for inscriptions and runes.
    D_Image *m_posyIcon = nullptr, *m_levelImage = nullptr, *m_positionImage = nullptr;
    D_Label* m_level = nullptr;

private:
    bool m_ready = false;
};

// An item, and how many of it the player owns.
class D_ItemCanvas : public ItemSlot {
public:
    using ItemSlot::ItemSlot;
    // Makes an empty control, for layouts that lack this one.
    D_ItemCanvas(float width, float height) : ItemSlot(width, height, {}) {}
    enum Show { Icon = 2, Quality = 4, Count = 8 };

    void SetItem(uint16_t id, int flags = Icon | Quality | Count);
    void ClearItemInfo();  // empties the slot
    void SetInvisible();   // hides the item, but `GetItem` still returns it
    void SetSelect(bool selected);
    void SetIcon(const std::string& file);  // replaces the item's icon
    void SetGray(bool gray) override;
    uint16_t GetItem() const { return m_id; }  // 0: the slot is empty
    D_Control* Clone() override;

protected:
    void _initUI() override;

private:
    // Shows an item that the tables lack (null), or an inscription or rune whose level they lack.
    void showIncomplete(const T_ItemInfo* item);
    void showCount(int count);

    D_Control *m_select = nullptr, *m_runeGround = nullptr;
    uint16_t m_id = 0;
    int m_flags = 0;
};

// One good of the props shop or of the best-of-three shop, with its price.
class D_ShopItemCanvas : public ItemSlot {
public:
    using ItemSlot::ItemSlot;
    // Makes an empty control, for layouts that lack this one.
    D_ShopItemCanvas(float width, float height) : ItemSlot(width, height, {}) {}
    enum Show { Icon = 1, Price = 2, Quality = 4 };

    // `shop`: `PropsShop` or `Best3Shop`. `index`: a place among the shop's present goods, from 0.
    void SetItemIndex(int shop, int index, int flags = Icon | Price | Quality);
    D_Control* Clone() override;

protected:
    void _initUI() override;

private:
    void showPrice(int price, bool isBought);

    D_Image* m_coin = nullptr;
    D_Label* m_count = nullptr;
    int m_shop = 0, m_flags = 0;
};

// An item that is a reward: icon and quality, without a count.
class D_RewardItemCanvas : public ItemSlot {
public:
    using ItemSlot::ItemSlot;

    void SetItem(uint16_t id);
    D_Control* Clone() override;

protected:
    D_Canvas* holder() override;
};

// A slot of the wishing well, whose screen fills it.
class D_WishingItemCanvas : public D_Custom {
public:
    using D_Custom::D_Custom;

    void SetItem(uint16_t) {}
    D_Control* Clone() override;
};
