// The window of the guild's heroes: a list, one hero, and donations with which members make him stronger. The
// member gets points for the guild's shop; for a donation towards a star he gets another reward.
#pragma once

#include <vector>

#include "Classes/Data/Goods.h"
#include "Classes/Net/NetCenter/GuildDomainRecords.h"
#include "Classes/UI/Base/Effects.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/PagedText.h"
#include "Classes/UI/Base/PlaceBehind.h"
#include "Classes/UI/Base/Refreshable.h"
#include "Classes/UI/Base/TabStrip.h"

class Hero;

class CD_HeroFrame : public FormBase, public Refreshable {
public:
    CD_HeroFrame() : FormBase("cd_hero.xml") {}
    static CD_HeroFrame* Instance() { return single<CD_HeroFrame>(); }

    enum E_CDHeroFrameTab { PageList, PageInfo, PageDonate };
    void Show(E_CDHeroFrameTab page);
    // Open a hero's page, or his donations of one kind. Do nothing if the guild doesn't have him.
    void ShowHeroInfo(uint32_t hero);
    void ShowHeroDonate(uint32_t hero, GuildDonation donation);
    void Refresh() override;
    void Update();                                         // once a second
    void RespGuildDonate(const MSG_RESP_GUILD_DONATE& m);  // the player has donated something

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;
    void _doClose() override;

private:
    const Hero* hero() const;                 // the hero who is shown; null: none
    std::vector<Hero*> sortedHeroes() const;  // all heroes of the guild, in the order of the list
    void _changeTab(E_CDHeroFrameTab page);
    void showList();
    void showInfo(const Hero& hero);
    void showDonation(const Hero& hero);
    void showChoices();               // shows the gifts of which the member can choose one
    void showStar(const Hero& hero);  // shows the only gift towards a star
    void showAttempts();              // shows how often the player can still donate
    void turn(int way);               // 1: to the next hero; -1: to the previous one
    // Opens the window for the hero's next star if he can get it now, else the donations for him.
    void learn();
    // `choice`: a row of `GuildDonateSingleConfig`, or `NoChoice`.
    void _donateClick(uint16_t choice);
    bool mayDonate(const Hero& hero, uint16_t choice);
    bool hasRoomFor(const Goods& reward);
    void enableDonations(bool on);

    E_CDHeroFrameTab m_page = PageList;
    GuildDonation m_donation = DonateExp;  // the kind of donations on `PageDonate`
    uint32_t m_hero = 0;
    TabStrip m_tabs;  // the tabs of `PageDonate`: `DonateExp` and `DonateSkill`
    PagedText m_skillText;
    Effects m_stars, m_glow, m_given;
    LayoutPosition m_timesAt;  // position of the label that shows how many times a donation counts
    bool m_resting = false;    // the buttons for donations are disabled for a moment, after a tap
};
