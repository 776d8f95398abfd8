// The window of the Calling Bell: tabs with the ways to get new heroes, what they cost (HeroRecruitOffers.h),
// payment (HeroRecruitPaying.cpp), and the heroes who have come (HeroRecruitResults.h).
#pragma once

#include <array>
#include <optional>
#include <vector>

#include "Classes/Logic/Heroes/HeroNews.h"
#include "Classes/Net/RequestLock.h"
#include "Classes/Platform/base/ScreenTabs.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/Refreshable.h"
#include "Classes/UI/Heroes/HeroRecruitResults.h"

class D_ListBox;

class HeroFrame_Recruit : public FormBase, public Refreshable {
public:
    HeroFrame_Recruit() : FormBase("heroRecruit.xml") {}
    static HeroFrame_Recruit* Instance() { return single<HeroFrame_Recruit>(); }

    void Show() override;
    void Close(bool animated = false) override;
    // The back button leads to `caller`.
    void ShowHeroRecruitMenu(FormBase* caller);
    void ShowFor(const ScreenTarget& target) override;  // `target.tab` is a `RecruitTab`; 0: the usual one
    // Sets the tab with which the window opens next time.
    void ShowTabType(RecruitTab tab) { m_wanted = tab; }
    void Update();  // once a second
    void Refresh() override;
    void UpdateRecruitHonorValue();

    // Called before a login: forgets the player's answers, so that each question about sparks is asked again.
    void InitFirstData() { m_confirmed = {}; }
    struct Consent {
        RecruitDraw draw;
        bool asItems = false;        // heroes arrive as items
        bool losesReceipts = false;  // the player has no room for more receipts
    };
    // The player has agreed to spend sparks.
    void Confirmed(const Consent& consent);
    static void installAnswers();

    // --- Answers of the server
    void SetRecruitOneEnable(bool enabled);
    void InitTabAndMenu();  // updates the tabs, since special offers begin and end
    void RespRecruitHero(const std::vector<NewHero>& heroes);
    void RespHeroACGet(const std::vector<NewHero>& heroes);
    void RespHeroLotteryGet(const std::vector<NewHero>& heroes);
    // Called by the guide: shows the hero whom all players have from the start, as if the bell had summoned
    // her.
    void GuideRecruitHero();

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;
    void _closeClickEvt(D_Control* control) override;

private:
    void showMenu();
    void showResults(RecruitDraw draw);
    void came(RecruitDraw draw, const std::vector<NewHero>& heroes);
    void refreshButtons();

    // --- Tabs and cards
    std::vector<RecruitTab> tabs() const;
    void openWantedTab();
    void _updateRecruitTabImg();
    void _updateRecruitMenuImg();
    void _TabEvt(D_Control* tab);
    struct Card {
        std::string picture, name, title;
        std::optional<RecruitDraw> draw = {};  // none: the card opens another window
    };
    std::vector<Card> cards() const;
    void showCard(D_Canvas* item, const Card& card);
    void _cardClick(D_Control* item);
    void showTimes();
    void showBalance();
    void _methodClick(D_Control*);
    void _updateCreateMethodBtn();
    void _infoClick(D_Control*);
    void _buyCardsClick(D_Control*);
    void _backClick(D_Control*);

    // --- Payment (HeroRecruitPaying.cpp)
    static bool asItems();  // whether heroes arrive as items in the bag
    void recruit(RecruitDraw draw);
    void send(RecruitDraw draw);
    bool hasRoom(RecruitDraw draw);

    D_Canvas* m_menu = nullptr;
    D_ListBox *m_tabs = nullptr, *m_cards = nullptr;
    HeroRecruitResults m_results;

    RecruitTab m_tab = CreditTab, m_wanted = CreditTab;
    RequestLock m_lock{[this] { refreshButtons(); }, RequestLock::Pays};
    bool m_wasFree = false,     // whether a hero was free when the window opened
        m_drewLimited = false;  // whether the limited offer was used since then
    struct Answers {
        bool plain = false, full = false;
    };
    // Answers to questions about sparks, by RecruitDraw, and by whether heroes arrive as items.
    std::array<std::array<Answers, 2>, 3> m_confirmed{};
};
