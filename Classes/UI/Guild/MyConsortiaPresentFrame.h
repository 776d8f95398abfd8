// Here members give the guild something: keepsakes, for which they get pledges, or name plates, which it
// needs for a new name.
#pragma once

#include "Classes/Net/RequestLock.h"
#include "Classes/UI/Base/CountStepper.h"
#include "Classes/UI/Base/Refreshable.h"
#include "Classes/UI/Guild/GuildPopFrame.h"

class D_EditBox;
enum GuildPresent : int32_t;

class MyConsortiaPresentFrame : public GuildPopFrame, public Refreshable {
public:
    MyConsortiaPresentFrame() : GuildPopFrame("MyConsortiaPresent.xml") {}
    static MyConsortiaPresentFrame* Instance() { return single<MyConsortiaPresentFrame>(); }

    void Refresh() override;
    // Requests a gift that the player has agreed to give.
    void request(GuildPresent kind, int32_t amount);
    void answered() { m_lock.release(); }  // the server has accepted or refused a gift

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;

private:
    // Shows the form for this kind, with current numbers. `kind`: PresentKeepsakes or PresentRenameItems.
    void showTab(GuildPresent kind);
    int mostKeepsakes() const;  // how many the player may still give today
    void give();
    void giveKeepsakes();
    void givePlates();
    void refreshButton();

    D_EditBox* m_keepsakes = nullptr;  // the number that the player types
    CountStepper m_plates;
    GuildPresent m_kind{};  // what the player gives with the form
    // Locked while a gift is requested. The window closes meanwhile, and may open again before the answer.
    RequestLock m_lock{[this] { refreshButton(); }, RequestLock::Pays};
};
