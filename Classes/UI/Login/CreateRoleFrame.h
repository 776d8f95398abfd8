// Where a player chooses his name, and later another one.
#pragma once

#include "Classes/UI/Base/FormBase.h"

class D_EditBox;

class CreateRoleFrame : public FormBase {
public:
    // It brings a shade of its own, and leaves the other windows open.
    CreateRoleFrame() : FormBase("createRole.xml", false, false) {}
    static CreateRoleFrame* Instance() { return single<CreateRoleFrame>(); }

    // While a guide runs, only the one that asks for a name opens it.
    void Show() override;
    // From now on, until it is opened again, the name replaces one.
    void UpadatePlayerName();
    void SetName(const std::string& name);
    void ReqChangeName(const std::string& name);

protected:
    void _initUI() override;
    void _initData() override;
    void _closeClickEvt(D_Control* control) override;

private:
    void _okClick(D_Control*);

    D_EditBox* m_name = nullptr;
    D_Label *m_hint = nullptr, *m_okLabel = nullptr;
    bool m_renames = false;
};
