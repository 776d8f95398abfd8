// Opens after the player has ordered lost soldiers again, and offers to finish training for sparks.
#pragma once

#include <vector>

#include "Classes/Net/SoldierRecords.h"
#include "Classes/UI/Base/FormBase.h"

class BarracksAllBuyAlertFrame : public FormBase {
public:
    BarracksAllBuyAlertFrame() : FormBase("BarracksAllAlert.xml") {}
    static BarracksAllBuyAlertFrame* Instance() { return single<BarracksAllBuyAlertFrame>(); }

    // Collects the barracks whose training can be finished, and the price. Returns false if the price is 0.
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
