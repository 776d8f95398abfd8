// The window in which a player chooses his name, and later changes it.
#pragma once

#include "Classes/UI/Base/FormBase.h"

class D_EditBox;

class CreateRoleFrame : public FormBase {
public:
    // It has a shade of its own, isn't centred, and doesn't close other windows.
    CreateRoleFrame() : FormBase("createRole.xml", false, false) {}
    static CreateRoleFrame* Instance() { return single<CreateRoleFrame>(); }

    // Does nothing while a guide runs, unless that is the guide that asks for a name.
    void Show() override;
    // From now on the window renames the player instead of naming a new one, until it opens again.
    void UpadatePlayerName();
    void SetName(const std::string& name);        // as `UpadatePlayerName`, and fills in a name
    void ReqChangeName(const std::string& name);  // sends the new name to the server

protected:
    void _initUI() override;
    void _initData() override;
    void _closeClickEvt(D_Control* control) override;

private:
    void _okClick(D_Control*);

    D_EditBox* m_name = nullptr;
    D_Label* m_hint = nullptr;  // shows how long the name may be
    D_Label* m_okLabel = nullptr;
    bool m_renames = false;  // true: the player is renamed; false: he has no name yet
};
