// Lists the hero families of a valley. For the best hero of the chosen family, it lists what gives him points
// for the fate. Buttons open the screens where he gets more points.
#pragma once

#include <vector>

#include "Classes/Logic/HeroFate/Player_HeroFate.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/Refreshable.h"

class HeroFateViewFrame : public FormBase, public Refreshable {
public:
    HeroFateViewFrame() : FormBase("HeroFateView.xml") {}
    static HeroFateViewFrame* Instance() { return single<HeroFateViewFrame>(); }

    // `map`: the valley's number. `mark`: the family's number; 0: the first family of the list. An arrow
    // leads back to the caller, which may be null.
    void Show(uint8_t map, uint16_t mark, BaseFrame* caller);
    void Refresh() override;

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;

private:
    struct HeroFateView_UIData {
        uint16_t mark = 0;
        uint32_t hero = 0;  // the best hero of the family; 0: the player has none
        int32_t score = 0;  // the hero's points
    };

    using FormBase::Show;
    void initListData();  // fills `m_entries`, and chooses the first one if none is chosen
    void updateHeroList();
    void updateAttrList();
    void showSum(D_Canvas* row, const Hero& hero);
    void showSource(D_Canvas* row, const Hero& hero, HFCalcType source, uint32_t name);
    const HeroFateView_UIData* entry() const;  // the entry of the family `m_mark`
    void openGrowth(HFCalcType type);  // opens the screen where the hero gets more points of this kind

    uint8_t m_map = 0;                           // the valley
    uint16_t m_mark = 0;                         // the chosen family
    std::vector<HeroFateView_UIData> m_entries;  // the valley's families, as they are listed
};
