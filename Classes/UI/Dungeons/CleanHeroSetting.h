// Chooses who gains the experience of a sweep: up to six heroes, who are stored on this device.
#pragma once

#include <functional>
#include <string>

#include "Classes/Data/ItemKinds.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Heroes/HeroPicker.h"

// What is swept: a stage of the Fog Road, or a night on the hedge.
enum E_CleanType { SweepsDungeon = 0, SweepsDefence = 1 };

class CleanHeroSetting : public FormBase {
public:
    CleanHeroSetting() : FormBase("CleanHeroSetting.xml") {}
    static CleanHeroSetting* Instance() { return single<CleanHeroSetting>(); }

    // For `ItemUse::onUsed`: begins the sweep once a ticket for the defence was used.
    static constexpr int TicketAndSweep = 20'000 + DefenceTicket;

    using FormBase::Show;
    void Show(E_CleanType kind, int stage);
    void Close(bool animated = false) override;
    // Sets the stage without opening the window: `DoRequestInstanceClean` then uses the saved heroes.
    void setStage(E_CleanType kind, int stage) { m_kind = kind, m_stage = stage; }
    // Requests the sweep of the stage with the saved heroes.
    void DoRequestInstanceClean();
    // How the nights on the hedge (`SweepsDefence`) are swept. Their feature sets this.
    struct Defence {
        std::function<void(int night)> request;
        std::function<bool()> waits;  // whether an answer to a request is awaited
        std::string screen;           // name of the screen to which the player returns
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
    int m_stage = 0;  // id of the stage or night
};
