// Everybody is in training: whoever can't wait has all barracks finish at once.
#pragma once

#include <vector>

#include "Classes/Net/SoldierRecords.h"
#include "Classes/UI/Base/FormBase.h"

class BarracksAllBuyAlertFrame : public FormBase {
public:
    BarracksAllBuyAlertFrame() : FormBase("BarracksAllAlert.xml") {}
    static BarracksAllBuyAlertFrame* Instance() { return single<BarracksAllBuyAlertFrame>(); }

    // Looks at all barracks. False when there is nothing to hurry.
    bool isCanShow();
    int price() const { return m_price; }
    const std::vector<SoldierBatchCreate>& batch() const { return m_barracks; }

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;

private:
    std::vector<SoldierBatchCreate> m_barracks;
    int m_price = 0;
};
