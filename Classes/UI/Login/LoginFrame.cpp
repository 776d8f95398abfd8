#include "Classes/UI/Login/LoginFrame.h"

#include "Classes/Logic/GameLogic.h"
#include "Classes/Platform/base/Globals.h"
#include "Classes/Platform/base/NotBuilt.h"
#include "engine/base/Log.h"

LoginFrame* LoginFrame::Instance() {
    static LoginFrame frame;
    return &frame;
}
void LoginFrame::Show() {
    SetTips("");
    GameLogic* game = GameLogic::Instance();
    g_Lang == 7 ? game->RequestVekIDByThird() : game->RequestVekIDByGuest();
}
void LoginFrame::SetTips(const std::string& text) {
    m_tips = text;
    if (!text.empty()) engine::log("login: %s", text.c_str());
}

LoadFrame* LoadFrame::Instance() {
    static LoadFrame frame;
    return &frame;
}

AnnounceFrame* AnnounceFrame::Instance() {
    static AnnounceFrame frame;
    return &frame;
}
void AnnounceFrame::Show(E_AnnounceType type) {
    NOT_BUILT("AnnounceFrame::Show");
    m_type = type;
}
