// The Fair Tent: a tab for each open festival, up to four, and a row for each swap that it offers. In the
// code, a swap is an `exchange`.
#pragma once

#include <array>

#include "Classes/Data/Goods.h"
#include "Classes/Net/NetCenter/FestivalsMessages.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/Refreshable.h"
#include "Classes/UI/Base/TabStrip.h"

class D_ListBox;
enum class SwapSide;

class FestivalFrame : public FormBase, public Refreshable {
public:
    FestivalFrame() : FormBase("Festival.xml") {}
    static FestivalFrame* Instance() { return single<FestivalFrame>(); }

    void Show() override;  // opens only during a festival
    void Update();         // updates the time that is left
    void Refresh() override;
    void RespFestivalExchangeSuccess();          // called when the server has made a swap
    int festival() const { return m_festival; }  // id of the chosen festival; -1: none yet

    // Requests the swap, once the player has agreed to give the chosen heroes away. Returns false if nothing
    // was sent.
    bool DoRequestFestivalExchange();
    // `hero`: id of one of the player's heroes.
    bool IsHeroSelected(uint32_t hero) const;  // whether this hero is chosen for one of the swaps
    void SetHeroSelect(uint32_t hero);         // fills the card from which the choice was opened; 0: none

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;

private:
    struct UIListItem {
        enum Status { Possible, TooLittle, TooOften } status;
        uint16_t exchange;                 // id of the swap
        std::array<uint32_t, 2> heroes{};  // ids of the heroes whom the player will give away; 0: not chosen
    };
    struct Card {  // a card on which the player chooses a hero for a swap
        uint16_t exchange = 0;
        size_t place = 0;  // the hero's index in `UIListItem::heroes`
    };
    const FestivalExchange* exchangeOf(const UIListItem& row) const;  // null once the festivals are over
    bool takesHeroes() const;  // whether the chosen festival takes heroes
    // Whether the swap is possible, and the heroes for it are chosen.
    bool canExchange(const UIListItem& row) const;
    UIListItem* rowOf(uint16_t exchange);  // null: the chosen festival doesn't have this swap

    // `row` is an index in `m_rows`.
    void setFrameTab(int festival);  // shows this festival
    void initExchangeData();         // fills `m_rows` for the chosen festival
    void updateList();
    void updateExchangeListItem(D_Canvas* canvas, size_t row);
    // `showGoods` fills the row of a swap of goods; `showGroups` that of a swap that takes heroes, with two
    // groups of costs and one of rewards.
    void showGoods(D_Canvas* canvas, const FestivalExchange& exchange);
    void showGroups(D_Canvas* canvas, size_t row);
    void showGroup(D_Canvas* group, const std::vector<Goods>& goods, SwapSide side);
    void bindHeroData(D_Canvas* card, size_t row, size_t place, const FestivalHeroInfo& wanted);
    void exchangeClick(size_t row);
    // Whether the player can hold all rewards. If he can't, shows why.
    bool checkRewardItemNum(const FestivalExchange& exchange);

    TabStrip m_tabs;
    std::array<D_ListBox*, 2> m_lists{};  // the lists of swaps; index: `takesHeroes`
    std::vector<int> m_shown;             // ids of the festivals, in the order of the tabs
    int m_festival = -1;
    std::vector<UIListItem> m_rows;  // the chosen festival's swaps, in the order of the list
    Card m_openCard;                 // the card for which a hero is being chosen
    uint16_t m_pending = 0;          // id of the swap about which the player is asked
};
