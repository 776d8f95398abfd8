// The window of the guild's heroes: a list, one hero, and donations with which members make him stronger. The
// member gets points for the guild's shop; for a donation towards a star he gets another reward.
#pragma once

#include <vector>

#include "Classes/Net/GuildDomainRecords.h"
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
    // Do nothing if the guild doesn't have the hero.
    void ShowHeroInfo(uint32_t hero);
    void ShowHeroDonate(uint32_t hero, GuildDonation what);
    void Refresh() override;
    void Update();  // once a second
    void RespGuildDonate(const MSG_RESP_GUILD_DONATE& m);

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;
    void _doClose() override;

private:
    const Hero* hero() const;
    std::vector<Hero*> sorted() const;
    void _changeTab(E_CDHeroFrameTab page);
    void open(E_CDHeroFrameTab page);
    void showList();
    void showInfo(const Hero& hero);
    void showDonation(const Hero& hero);
    void showChoices();
    void showStar(const Hero& hero);
    void showAttempts();
    void turn(int way);  // 1: to the next hero; -1: to the previous one
    void learn();
    void _donateClick(uint16_t choice);
    bool mayDonate(const Hero& hero, uint16_t choice);
    bool hasRoomFor(const Goods& reward);
    void enableDonations(bool on);

    E_CDHeroFrameTab m_page = PageList;
    GuildDonation m_what = DonateExp;
    uint32_t m_hero = 0;
    TabStrip m_tabs;
    PagedText m_skillText;
    Effects m_stars, m_glow, m_given;
    LayoutPosition m_timesAt;  // position of the label that shows how many times a donation counts
    bool m_resting = false;    // the buttons for donations are disabled for a moment, after a tap
};
