// What a member gives: keepsakes for the guild's pledges, or name plates towards its new name.
#pragma once

#include "Classes/UI/Base/CountStepper.h"
#include "Classes/UI/Base/Refreshable.h"
#include "Classes/UI/Guild/GuildPopFrame.h"

class D_EditBox;

class MyConsortiaPresentFrame : public GuildPopFrame, public Refreshable {
public:
    MyConsortiaPresentFrame() : GuildPopFrame("MyConsortiaPresent.xml") {}
    static MyConsortiaPresentFrame* Instance() { return single<MyConsortiaPresentFrame>(); }

    void Refresh() override;

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;

private:
    void showTab(bool plates);
    int mostKeepsakes() const;  // that may still be given today
    void give();
    void giveKeepsakes();
    void givePlates();

    D_EditBox* m_keepsakes = nullptr;
    CountStepper m_plates;
    bool m_givesPlates = false;
};
