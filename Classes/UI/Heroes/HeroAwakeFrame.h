// Awakens a hero: shows what he becomes and what that costs, and lets the player choose heroes of a family,
// or substitutes, that are used up for it.
#pragma once

#include <cstdint>
#include <utility>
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
    // Called when items have changed: updates the costs, unless an answer is awaited.
    void ReflashItem();
    void Refresh() override { ReflashItem(); }

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;
    void _doClose() override;

private:
    // What the player can use up: keepsakes in general, cards of the family, or other heroes.
    enum Option { Keepsakes, Card, Family };
    struct Choice {
        int keepsakes = 0, cards = 0;  // how many heroes are replaced by keepsakes, and by cards
        std::vector<uint8_t> heroes;   // the heroes' ids
        int count() const { return keepsakes + cards + int(heroes.size()); }
    };

    using FormBase::Show;
    const Hero* hero() const;
    // What the hero's awakening takes; null if he can't awaken, or is awake already.
    const T_HeroAwakeInfo* row() const;
    int missing() const;  // how many heroes the player still has to choose
    // `card`, `relatives` and `updateCells` may only be called while `row` isn't null.
    uint16_t card() const;                       // the card of the family; 0: there is none
    std::vector<const Hero*> relatives() const;  // the heroes who can be used up, weakest first

    void _refreshHeroInfo();  // shows what the hero will be at his highest level
    void showFigure(const T_HeroInfo& kind);
    enum Values { Future, Current };
    void showValues(const T_HeroInfo& kind, int level, int64_t attack, int64_t health, Values when);
    void _refreshTermCanvas();       // shows the costs, and how many heroes are chosen
    void initChooseHero_HeroList();  // fills the list of what can be used up
    void addCell(Option option, int id);
    void updateCells();
    bool isChosen(Option option, int id) const;
    // Chooses what a cell of this list offers, or removes it from the choice.
    void _heroLstItemEvt(Option option, int id);
    void _showPopUI();  // shows which books the player gets back, before he agrees
    void AwakeHero();

    uint32_t m_hero = 0;
    // What the list offers: a hero's id, the card's item, or 0 for keepsakes.
    std::vector<std::pair<Option, int>> m_offered;
    Choice m_choice;
    RequestLock m_lock{nullptr, RequestLock::Pays};  // locked until the request to awaken is answered
    InnerPop m_choosing, m_refund;  // windows for choosing heroes, and for books that the player gets back
    D_ListBox* m_list = nullptr;
    LayoutPosition m_listPlace;
    Effects m_glow, m_rise;  // on the hero's figure: `m_glow` always, `m_rise` when he awakens
};
