// Who has won the war for territory.
#pragma once

#include "Classes/UI/Base/BaseFrame.h"

class TerritoryResultFrame : public BaseFrame {
public:
    TerritoryResultFrame() : BaseFrame("TerritoryResult.xml") {}
    static TerritoryResultFrame* Instance() { return single<TerritoryResultFrame>(); }
    void Refresh();

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;
};
