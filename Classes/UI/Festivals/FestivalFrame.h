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

class FestivalFrame : public FormBase, public Refreshable {
public:
    FestivalFrame() : FormBase("Festival.xml") {}
    static FestivalFrame* Instance() { return single<FestivalFrame>(); }

    void Show() override;  // opens only during a festival
    void Update();         // updates the time that is left
    void Refresh() override;
    void RespFestivalExchangeSuccess();
    int festival() const { return m_festival; }

    // Requests the swap. Called when the player has agreed to give the chosen heroes away.
    bool DoRequestFestivalExchange();
    bool IsHeroSelected(uint32_t hero) const;
    void SetHeroSelect(uint32_t hero);  // fills the card from which the choice was opened; 0: none

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;

private:
    struct UIListItem {
        enum Status { Possible, TooLittle, TooOften } status;
        uint16_t exchange;
        std::array<uint32_t, 2> heroes{};  // the heroes whom the player will give away
    };
    struct Card {  // the card on which the player chooses a hero for a swap
        uint16_t exchange = 0;
        size_t place = 0;  // the hero's index in `UIListItem::heroes`
    };
    const FestivalExchange* exchange(const UIListItem& row) const;
    bool takesHeroes() const;
    bool canExchange(const UIListItem& row) const;
    UIListItem* rowOf(uint16_t exchange);

    void setFrameTab(int festival);
    void initExchangeData();
    void updateList();
    void updateExchangeListItem(D_Canvas* canvas, size_t row);
    void showGoods(D_Canvas* canvas, const FestivalExchange& exchange);
    void showGroups(D_Canvas* canvas, size_t row);
    void bindHeroData(D_Canvas* card, size_t row, size_t place, const FestivalHeroInfo& wanted);
    void exchangeClick(size_t row);
    // Whether the player can hold all rewards. If he can't, shows why.
    bool checkRewardItemNum(const FestivalExchange& exchange);

    TabStrip m_tabs;
    std::array<D_ListBox*, 2> m_lists{};  // for swaps of items, and of heroes
    std::vector<int> m_shown;             // festivals, by tab
    int m_festival = -1;
    std::vector<UIListItem> m_rows;
    Card m_open;             // the card for which a hero is being chosen
    uint16_t m_pending = 0;  // the swap about which the player is asked
};
