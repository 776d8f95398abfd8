// The window in which a soul arm is finished (other names call this last step promoted or advanced). It takes
// an item, and heroes, who are lost. Keepsakes and another item can replace heroes.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "Classes/Net/NetCenter/SoulArmsMessages.h"
#include "Classes/UI/Base/FormBase.h"

class D_ListBox;
class Hero;
struct SoulArmsBaseInfo;

// `PromotionTabMaterial`: the list in which the player chooses what he gives.
enum E_SAPromotionFrameTab { PromotionTabOverview = 0, PromotionTabMaterial = 1 };

class SoulArmsPromotionFrame : public FormBase {
public:
    SoulArmsPromotionFrame() : FormBase("SoulArmsPromotion.xml") {}
    static SoulArmsPromotionFrame* Instance() { return single<SoulArmsPromotionFrame>(); }

    void Show(const SoulArmsBaseInfo* kind);
    void ReflashItem();  // called when the number of an item has changed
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
    // A hero, or something that the player can give in place of heroes.
    struct ChooseObj {
        Source source;
        int id;         // an item, or a hero's object id
        int count = 0;  // how many heroes it stands for; 0: not chosen
    };
    const SoulArmsBaseInfo* kind() const;  // the kind of the soul arm
    void _initChooseHeroData();            // fills `m_choices`
    // Heroes whom the player can give, the least valuable first.
    std::vector<const Hero*> usableHeroes() const;
    int selected() const;                          // how many heroes the player's choices stand for
    int lacking() const;                           // how many heroes are still missing
    int available(const ChooseObj& choice) const;  // how many heroes this choice could stand for
    void _changeTab(E_SAPromotionFrameTab tab);
    void _refreshInfoCanvas();    // shows the soul arm before and after
    void _refreshBottomCanvas();  // shows what finishing the soul arm costs, and the button
    void showChoices();
    void _updateHeroListItemCanvas(D_Canvas* cell, const ChooseObj& choice);
    void showItemCount(D_Canvas* cell, const ChooseObj& choice);
    void _heroListItemEvt(size_t index);  // chooses an entry of the list, or removes it from the choice
    void finishClick();
    void buy(uint16_t item);

    uint16_t m_id = 0;  // the soul arm
    E_SAPromotionFrameTab m_tab = PromotionTabOverview;
    std::vector<ChooseObj> m_choices;  // in the order of the list
    D_ListBox* m_list = nullptr;
    bool m_ready = false;                      // the player has the item, and enough heroes are chosen
    MSG_REQUEST_ADVANCE_SOULARMS m_request{};  // what the player had chosen when he tapped the button
};
