// Chooses who gains the experience of a sweep: up to six heroes, who are stored on this device.
#pragma once

#include "Classes/Data/ItemKinds.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Heroes/HeroPicker.h"

enum E_CleanType { SweepsDungeon = 0, SweepsDefence = 1 };

class CleanHeroSetting : public FormBase {
public:
    CleanHeroSetting() : FormBase("CleanHeroSetting.xml") {}
    static CleanHeroSetting* Instance() { return single<CleanHeroSetting>(); }

    // The use of a ticket for the defence, after which the sweep begins.
    static constexpr int TicketAndSweep = 20'000 + DefenceTicket;

    using FormBase::Show;
    void Show(E_CleanType kind, int stage);
    void Close(bool animated = false) override;
    // Chooses a stage without opening the window, for the saved line-up.
    void setStage(E_CleanType kind, int stage) { m_kind = kind, m_stage = stage; }
    void DoRequestInstanceClean();
    // The sweep of the nights on the hedge; their feature sets it.
    struct Defence {
        std::function<void(int stage)> request;
        std::function<bool()> waits;  // whether an answer to a request is awaited
        std::string screen;
    } defence;

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;

private:
    void showCount();
    void save();
    void start();
    void goBack();

    HeroPicker m_picker;
    E_CleanType m_kind = SweepsDungeon;
    int m_stage = 0;
};
