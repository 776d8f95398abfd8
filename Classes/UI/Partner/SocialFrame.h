// Lists the player's friends in the partner's network by their battle power, up to ten on each page. The
// panel slides in from the edge of the screen.
#pragma once

#include "Classes/Net/NetCenter/PartnerMessages.h"
#include "Classes/UI/Base/EdgePanel.h"
#include "Classes/UI/Base/InnerPop.h"

class D_ListBox;

class SocialFrame : public EdgePanel {
public:
    SocialFrame() : EdgePanel("social.xml") {}
    static SocialFrame* Instance() { return single<SocialFrame>(); }

    void AppendItemVelmoraFriend(const MSG_RESP_FRIENDRANK& page);  // shows this page in place of the last
    void ReflashVelmoraFriendFace(int64_t userId);  // called when the friend's picture has arrived
    void SetRefuseGiftFlag(bool refuse);            // refuses or accepts races that friends send

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;
    void tipClick() override;
    void slides(bool in) override;

private:
    using Friend = MSG_RESP_FRIENDRANK::T_SocialFriend;

    void turn(int page);                  // requests a page, from 0
    void fill(D_Canvas* row, int index);  // `index`: the friend's place on the page, from 0
    void fillFace(D_Canvas* row, const Friend& person);
    void showAsked();                 // shows which friends the player can still ask for races today
    void ask(const Friend& person);   // asks the friend for races
    void race(const Friend& person);  // starts a race against the friend's heroes
    void refuseClick();  // refuses races that friends send, after a question, or accepts them again
    void openMenu(D_Canvas* row);
    void invite();  // invites others to the game, in the partner's app

    D_ListBox* m_list = nullptr;
    InnerPop m_menu;  // the menu of the friend whose picture was tapped
    MSG_RESP_FRIENDRANK m_page{};
};
