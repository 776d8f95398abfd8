// The window in which a soul arm is finished: promoted or advanced, as other names call its last step. It
// takes an item, and heroes, who are lost. Keepsakes and another item can replace heroes.
#pragma once

#include <vector>

#include "Classes/Net/NetCenter/SoulArmsMessages.h"
#include "Classes/UI/Base/Effects.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/PlaceBehind.h"

class D_ListBox;
struct SoulArmsBaseInfo;

enum E_SAPromotionFrameTab { PromotionTabOverview = 0, PromotionTabMaterial = 1 };

class SoulArmsPromotionFrame : public FormBase {
public:
    SoulArmsPromotionFrame() : FormBase("SoulArmsPromotion.xml") {}
    static SoulArmsPromotionFrame* Instance() { return single<SoulArmsPromotionFrame>(); }

    void Show(const SoulArmsBaseInfo* kind);
    void ReflashItem();
    // Sends what was chosen, after the player has confirmed it.
    void PromotionSoulArms();

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;

private:
    using FormBase::Show;
    enum Source {
        Substitute,  // the item `ItemNeed`, which replaces any of the heroes
        Keepsake,    // a hero's keepsake
        OwnHero
    };
    struct ChooseObj {
        Source source;
        int id;     // an item, or a hero's object id
        int count;  // how many heroes it stands for; 0: not chosen
    };
    const SoulArmsBaseInfo* kind() const;
    void _initChooseHeroData();
    int selected() const;                          // how many heroes the player's choices stand for
    int lacking() const;                           // how many heroes are still missing
    int available(const ChooseObj& choice) const;  // how many heroes this choice could stand for
    void _changeTab(E_SAPromotionFrameTab tab);
    void _refreshInfoCanvas();
    void _refreshBottomCanvas();
    void showChoices();
    void _updateHeroListItemCanvas(D_Canvas* cell, const ChooseObj& choice);
    void _heroListItemEvt(size_t index);
    void finishClick();
    void buy(uint16_t item);

    uint16_t m_id = 0;
    E_SAPromotionFrameTab m_tab = PromotionTabOverview;
    std::vector<ChooseObj> m_choices;
    D_ListBox* m_list = nullptr;
    bool m_ready = false;  // the player has the item, and enough heroes are chosen
    MSG_REQUEST_ADVANCE_SOULARMS m_request{};
};

// Shows that a soul arm is finished.
class SoulArmsPromotionEffectFrame : public BaseFrame {
public:
    SoulArmsPromotionEffectFrame();
    static SoulArmsPromotionEffectFrame* Instance() { return single<SoulArmsPromotionEffectFrame>(); }

    void RespAdvanceSuccess(const SoulArmsInfoNode& arms);
    void Close(bool animated = false) override;

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;

private:
    uint16_t m_id = 0;
    LayoutPosition m_home;
    Effects m_effect;
};
