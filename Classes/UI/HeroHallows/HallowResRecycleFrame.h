// The window in which the player gives back all his relics. They are locked again, and he gets back the
// thanks that he has spent on them.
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
    void updateHallow();  // shows the relics and their levels
    void updateBottom();  // shows what the player gets back
    void recycle();       // gives the relics back, after a question

    PagedText m_tip;
};
