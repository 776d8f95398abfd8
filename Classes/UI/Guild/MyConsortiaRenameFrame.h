// Gives the guild another name, once its members have given enough name plates.
#pragma once

#include "Classes/UI/Guild/GuildPopFrame.h"

class D_EditBox;

class MyConsortiaRenameFrame : public GuildPopFrame {
public:
    MyConsortiaRenameFrame() : GuildPopFrame("MyConsortiaRename.xml") {}
    static MyConsortiaRenameFrame* Instance() { return single<MyConsortiaRenameFrame>(); }

    // Closes the window, since the name has changed.
    void RespOK();

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;

private:
    void rename();

    D_EditBox* m_name = nullptr;
};
