// Here guild members speed up each other's eggs: lists the player's own egg, and those of all members who
// have asked for help.
#pragma once

#include <vector>

#include "Classes/Net/NetCenter/PetsMessages.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/Pager.h"
#include "Classes/UI/Base/Refreshable.h"

class ConsortiaPetListFrame : public FormBase, public Refreshable {
public:
    ConsortiaPetListFrame() : FormBase("ConsortiaPetList.xml") {}
    static ConsortiaPetListFrame* Instance() { return single<ConsortiaPetListFrame>(); }

    void Update(float seconds);  // shows the time until the player's egg hatches
    void RefreshHatchInfo();     // called when the player's nests have changed
    void Refresh() override { RefreshHatchInfo(); }
    // Called for each part of the list of eggs. The last call shows the list.
    void RespHelpInfoList(const MSG_RESP_PET_EGG_SPEEDHELPINFO& message);
    // The player has helped other members.
    void RespPetEggSpeedHelp(const MSG_RESP_PET_EGG_SELFHELPSPEED& message);
    // A member has helped the player.
    void RespPetEggOtherSpeedHelp(const MSG_RESP_PET_EGG_HELPSPEED& message);
    // Called when another member needs help.
    void RespRespPetEggPublishSpeedHelp(const MSG_RESP_PET_EGG_PUBLISH_SPEEDHELP& m);

protected:
    void _doClose() override;
    void _initUI() override;
    void _setText() override;
    void _initData() override;

private:
    void askForHelp();
    void showOwn();
    void showPage(int page);
    void showRow(D_Canvas* row, size_t index);
    // Whether the player can help with this egg.
    static bool takesHelp(const ConsortiaPetEggHelpInfo& egg);

    Pager m_pager;
    std::vector<ConsortiaPetEggHelpInfo> m_eggs;  // eggs of other members
    ConsortiaPetEggHelpInfo m_own{};              // the player's egg
};
