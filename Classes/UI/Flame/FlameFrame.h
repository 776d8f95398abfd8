// The guild's flame: its reward, other guilds from whose flames the player can steal, thieves whom he can
// stop, and a ranking of the members who have stolen, or have stopped thieves, most often. On a separate
// page, the player chooses the hero who steals or who stops a thief.
#pragma once

#include "Classes/Net/NetCenter/FlameMessages.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/Pager.h"
#include "Classes/UI/Base/TabStrip.h"
#include "Classes/UI/Guild/GuildLook.h"
#include "Classes/UI/Heroes/HeroPicker.h"

enum E_FlameFrameTab {
    FlameOverview = 1,
    FlameGrabList = 2,
    FlameDefendList = 3,
    FlameGrab = 4,    // choose a hero who steals from another flame
    FlameDefend = 5,  // choose a hero who stops a thief
    FlameRecords = 6,
};

class FlameFrame : public FormBase {
public:
    FlameFrame() : FormBase("Flame.xml") {}
    static FlameFrame* Instance() { return single<FlameFrame>(); }

    void Show(E_FlameFrameTab page, FormBase* caller);  // `caller`: the window to return to, or null
    void Show() override { Show(FlameOverview, nullptr); }
    void ShowFrame() override;
    void Close(bool animated = false) override;

    void Reflash();  // updates everything but the lists
    // These fill the lists with the page that has arrived: guilds, thieves and members who have helped.
    void AppendRankInfo(const MSG_RESP_FLAME_RANK& m);
    void AppendDefendInfo(const MSG_RESP_FLAME_DEFEND_LIST& m);
    void AppendFlameRecordInfo(const MSG_RESP_FLAME_RECORD& m);
    // Lists the player's heroes on their way to `m_guild`.
    void RespFlameGrabHero(const MSG_RESP_FLAME_GRAB_HERO& m);
    void ReflashSelGrabHero();    // requests the heroes on their way again, if they are shown
    void ReflashFlameFreeHero();  // updates the list of heroes who can be sent
    void Update(float seconds);   // called once a second

protected:
    void _initUI() override;
    void _setText() override;
    void _doClose() override;

private:
    void open(E_FlameFrameTab page);
    void tapTab(int tab);
    void back();
    void showOverview();
    void showHeader();

    void listOnlyHigh(bool onlyHigh);
    void openGuild(uint32_t guildId);  // opens the page to choose a hero who steals from this guild
    void showTravellers();
    void moveTravellers(int seconds);

    void openThief(const FlameThief& thief);  // opens the page to choose a hero who stops this thief
    void showThieves();
    void moveThieves(int seconds);
    void showThief();

    void openHeroes();
    void choose(uint32_t hero);  // chooses the hero to send; 0: none
    void begin();                // sends the chosen hero
    void showTries();

    E_FlameFrameTab m_page = FlameOverview;
    TabStrip m_tabs;
    BannerView m_banner;
    Pager m_guildPages, m_thiefPages, m_recordPages;
    bool m_onlyHigh = false;                  // whether only guilds with high flames are listed
    MSG_RESP_FLAME_DEFEND_LIST m_thieves{};   // the page of thieves that is listed
    MSG_RESP_FLAME_GRAB_HERO m_travellers{};  // the player's heroes on their way to `m_guild`
    uint32_t m_guild = 0;                     // the guild from whose flame the player wants to steal
    FlameThief m_thief{};                     // the thief whom the player wants to stop
    HeroList m_heroes;                        // heroes who can be sent
    uint32_t m_chosen = 0;                    // id of the hero whom the player sends; 0: none yet
};
