// Shows any guild: its notice, its results, its members, and a button to join it.
#pragma once

#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/Pager.h"
#include "Classes/UI/Base/TabStrip.h"
#include "Classes/UI/Guild/GuildLook.h"

struct MSG_RESP_CONSORTIAMEMBER;
struct MSG_RESP_CONSORTIAPROCLAIM;
class D_ListBox;

class ConsortiaViewFrame : public FormBase {
public:
    ConsortiaViewFrame() : FormBase("ConsortiaView.xml") {}
    static ConsortiaViewFrame* Instance() { return single<ConsortiaViewFrame>(); }

    // `caller`: the window that is shown again afterwards.
    void Show(const MSG_RESP_RANKCONSORTIA_TEMP& guild, const GuildSeason& season, FormBase* caller);
    void Close(bool animated = false) override;  // ignores `animated`
    void membershipChanged();  // closes the window if the player is now a member of this guild
    void refreshJoinButton();  // called for example after the player has applied

    void RespConsortiaProclaim(const MSG_RESP_CONSORTIAPROCLAIM& message);
    void RespConsortiaMember(const MSG_RESP_CONSORTIAMEMBER& message);

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;

private:
    enum Tab { About, Members };
    using FormBase::Show;
    void choose(int tab);
    void showAbout();
    void openMembers();
    void join();

    TabStrip m_tabs;
    GuildCard m_card;
    Pager m_pager;
    D_ListBox* m_members = nullptr;
    MSG_RESP_RANKCONSORTIA_TEMP m_guild{};
    GuildSeason m_season{};
    bool m_noticeRequested = false;
};
