// Slots that show an item: in the bag, a shop, a reward. Layouts place them as custom controls by their file
// name.
#pragma once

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
    // Where the slot's controls are.
    virtual std::string folder() const { return {}; }

    void hideAll();
    void showQuality(int quality, bool visible);
    void showIcon(const std::string& file, bool visible);
    void showGear(const T_EquipmentLvlInfo& gear, bool inscription, bool visible);
    // Makes pictures grey. Call it after `SetImage`, which ends the grey.
    void gray(std::initializer_list<D_Image*> images, bool on);
    std::string emptyIcon(const T_ItemInfo* item) const;

    D_Image *m_labelBk = nullptr, *m_quality = nullptr, *m_icon = nullptr;
    D_Image *m_posyIcon = nullptr, *m_levelImage = nullptr, *m_positionImage = nullptr;
    D_Label *m_number = nullptr, *m_level = nullptr;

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
    void ClearItemInfo();
    void SetInvisible();
    void SetSelect(bool selected);
    void SetIcon(const std::string& file);
    void SetGray(bool gray) override;
    uint16_t GetItem() const { return m_id; }
    D_Control* Clone() override;

protected:
    void _initUI() override;

private:
    void showEmpty(const T_ItemInfo* item);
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

    void SetItemIndex(int shop, int index, int flags = Icon | Price | Quality);
    D_Control* Clone() override;

protected:
    void _initUI() override;

private:
    void showPrice(uint16_t item, bool bought);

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
    std::string folder() const override { return "ItemCanvs."; }
};

// A slot of the wishing well, whose screen fills it.
class D_WishingItemCanvas : public D_Custom {
public:
    using D_Custom::D_Custom;

    void SetItem(uint16_t) {}
    D_Control* Clone() override;
};
