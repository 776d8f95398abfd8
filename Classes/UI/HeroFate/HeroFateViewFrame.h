// How many points the best hero of each family has made for his fate, where they come from, and where more
// are to be had.
#pragma once

#include <vector>

#include "Classes/Logic/HeroFate/Player_HeroFate.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/Refreshable.h"

class HeroFateViewFrame : public FormBase, public Refreshable {
public:
    HeroFateViewFrame() : FormBase("HeroFateView.xml") {}
    static HeroFateViewFrame* Instance() { return single<HeroFateViewFrame>(); }

    // A mark of 0 chooses the first family. The parent, which may be null, comes back by the arrow.
    void Show(uint8_t map, uint16_t mark, BaseFrame* caller);
    void Refresh() override;

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;

private:
    struct HeroFateView_UIData {
        uint16_t mark = 0;
        uint32_t hero = 0;  // the best of the family; 0 without one
        int32_t score = 0;
    };

    using FormBase::Show;
    void initListData();
    void updateHeroList();
    void updateAttrList();
    const HeroFateView_UIData* entry() const;
    void raise(HFCalcType type);

    uint8_t m_map = 0;
    uint16_t m_mark = 0;
    std::vector<HeroFateView_UIData> m_entries;
};
