// Awakens a hero: shows what he becomes and what that costs, and lets the player choose heroes of a family,
// or substitutes, that are used up for it.
#pragma once

#include <vector>

#include "Classes/Net/RequestLock.h"
#include "Classes/UI/Base/Effects.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/InnerPop.h"
#include "Classes/UI/Base/PlaceBehind.h"
#include "Classes/UI/Base/Refreshable.h"

class D_ListBox;
class Hero;
struct T_HeroAwakeInfo;
struct T_HeroInfo;

class HeroAwakeFrame : public FormBase, public Refreshable {
public:
    HeroAwakeFrame() : FormBase("heroawake.xml") {}
    static HeroAwakeFrame* Instance() { return single<HeroAwakeFrame>(); }

    // Does nothing for a hero whose kind has no awakening.
    void Show(const Hero* hero);
    void ShowFor(const ScreenTarget& target) override;
    void RespHeroAwake(bool awake);  // false: the server has refused
    void ReflashItem();
    void Refresh() override { ReflashItem(); }

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;
    void _doClose() override;

private:
    // What the player can use up: keepsakes in general, cards of the family, or other heroes.
    enum Option { Keepsakes = 0, Card = 1, Family = 2 };
    struct Choice {
        int keepsakes = 0, cards = 0;  // how many heroes are replaced by keepsakes, and by cards
        std::vector<uint8_t> heroes;
        int count() const { return keepsakes + cards + int(heroes.size()); }
    };

    using FormBase::Show;
    const Hero* hero() const;
    const T_HeroAwakeInfo* row() const;
    uint16_t card() const;  // the card of the family; 0: there is none
    int missing() const;

    void _refreshHeroInfo();
    void showFigure(const T_HeroInfo& kind);
    void showValues(const T_HeroInfo& kind, int level, int64_t attack, int64_t health, bool planned);
    void _refreshTermCanvas();
    void initChooseHero_HeroList();
    void updateCells();
    bool isChosen(Option option, int id) const;
    void _heroLstItemEvt(Option option, int id);
    void _showPopUI();
    void AwakeHero();

    uint32_t m_hero = 0;
    std::vector<std::pair<Option, int>> m_offered;  // options with their ids, in the order of the list
    Choice m_choice;
    RequestLock m_lock{nullptr, RequestLock::Pays};
    InnerPop m_family, m_refund;
    D_ListBox* m_list = nullptr;
    LayoutPosition m_listPlace;
    Effects m_glow, m_rise;
};
