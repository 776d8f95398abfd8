// The towns of another guild's members, eight on each page. The player chooses one and attacks it.
#pragma once

#include <vector>

#include "Classes/Net/NetCenter/GuildBattleMessages.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/Pager.h"
#include "Classes/UI/Guild/GuildLook.h"

class ConsortiaBattleMemberFrame : public FormBase {
public:
    ConsortiaBattleMemberFrame() : FormBase("ConsortiaBattleMember.xml") {}
    static ConsortiaBattleMemberFrame* Instance() { return single<ConsortiaBattleMemberFrame>(); }

    // Opens the list; the caller also requests the guild's members. Does nothing while no season runs.
    void Show(uint32_t guildId);
    // While no season runs, shows the window of the season instead.
    void ShowFrame() override;
    void RespMsg(const MSG_RESP_CONSORTIA_BATTLE_MEMBER& message);
    void UpdateAddTimeBtn();  // shows the button for a ticket if the player can use one

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;
    void _doClose() override;
    void _closeClickEvt(D_Control*) override { back(); }

private:
    using FormBase::Show;
    static constexpr int RowsPerPage = 8, MostPages = 10;
    static constexpr int Nobody = -1;  // in place of a member's index in `m_members`
    void showPage(int page);
    void refresh();
    void choose(int member);  // `member`: an index, or `Nobody`. A tap on the chosen member attacks him.
    void attack();
    void back();

    uint32_t m_guildId = 0;
    std::vector<ConsortiaBattleMember> m_members;  // the strongest first
    std::vector<ConsortiaBattleMember> m_coming;   // received so far; they replace `m_members` when complete
    int m_chosen = Nobody;
    Pager m_pager;
    BannerView m_banner;
};
