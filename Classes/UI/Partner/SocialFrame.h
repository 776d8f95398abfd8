// Lists the player's friends in the partner's network by their battle power, up to ten on each page. The
// panel slides in from the edge of the screen.
#pragma once

#include <map>

#include "Classes/Net/NetCenter/PartnerMessages.h"
#include "Classes/UI/Base/EdgePanel.h"
#include "Classes/UI/Base/InnerPop.h"

class D_ListBox;

class SocialFrame : public EdgePanel {
public:
    SocialFrame() : EdgePanel("social.xml") {}
    static SocialFrame* Instance() { return single<SocialFrame>(); }

    void AppendItemVelmoraFriend(const MSG_RESP_FRIENDRANK& page);
    void ReflashVelmoraFriendFace(int64_t userId);
    void SetRefuseGiftFlag(bool refuse);

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;
    void tipClick() override;
    void slides(bool in) override;

private:
    using Friend = MSG_RESP_FRIENDRANK::T_SocialFriend;

    void turn(int page);
    void fill(D_Canvas* row, int index);
    void fillFace(D_Canvas* row, const Friend& person);
    void showAsked();
    void ask(const Friend& person);
    void race(const Friend& person);
    void refuseClick();
    void openMenu(D_Canvas* row);
    void invite();

    D_ListBox* m_list = nullptr;
    InnerPop m_menu;
    MSG_RESP_FRIENDRANK m_page{};
};
