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

    void Show(uint32_t guildId);  // the caller also requests the guild's members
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
    void showPage(int page);
    void refresh();
    void choose(int member);
    void attack();
    void back();

    uint32_t m_guildId = 0;
    std::vector<ConsortiaBattleMember> m_members, m_coming;  // `m_coming`: received, but not yet complete
    int m_chosen = -1;
    Pager m_pager;
    BannerView m_banner;
};
