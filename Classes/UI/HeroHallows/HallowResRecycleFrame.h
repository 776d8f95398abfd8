// The window in which the player resets all his relics to the state before they were unlocked, and gets back
// what he spent on them.
#pragma once

#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/PagedText.h"
#include "Classes/UI/Base/Refreshable.h"

class HallowResRecycleFrame : public FormBase, public Refreshable {
public:
    HallowResRecycleFrame() : FormBase("HallowResRecycle.xml") {}
    static HallowResRecycleFrame* Instance() { return single<HallowResRecycleFrame>(); }

    void Refresh() override;

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;

private:
    void updateHallow();
    void updateBottom();
    void recycle();

    PagedText m_tip;
};
