// The window of the Calling Bell: tabs with the ways to get new heroes, what they cost (HeroRecruitOffers.h),
// payment (HeroRecruitPaying.cpp), and the heroes who have come (HeroRecruitResults.h).
#pragma once

#include <map>
#include <optional>
#include <string>
#include <utility>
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
    // Opens the window with its cards. The back button leads to `caller`; if that is null, from the new
    // heroes back to the cards.
    void ShowHeroRecruitMenu(FormBase* caller);
    void ShowFor(const ScreenTarget& target) override;  // `target.tab` is a `RecruitTab`; 0: the usual one
    // Sets the tab with which the window opens next time.
    void ShowTabType(RecruitTab tab) { m_wanted = tab; }
    void Update();  // once a second
    void Refresh() override;
    void UpdateRecruitHonorValue();  // called when the number of the player's ribbons has changed

    // --- Questions before sparks are spent (HeroRecruitPaying.cpp)
    // Called before a login: forgets what the player has agreed to, so that he is asked again.
    void InitFirstData() { m_agreed.clear(); }
    struct Consent {
        RecruitDraw draw;
        bool asItems = false;        // heroes arrive as items
        bool losesReceipts = false;  // the player has no room for more receipts
    };
    // Called when the player has agreed: draws the heroes.
    void Confirmed(const Consent& consent);
    // Lets the answer to each question call `Confirmed`.
    static void installAnswers();

    // --- Answers of the server
    // False: the player can't draw heroes for now; true: he can again.
    void SetRecruitOneEnable(bool enabled);
    void InitTabAndMenu();  // updates the tabs, since special offers begin and end
    void RespRecruitHero(const std::vector<NewHero>& heroes);     // drawn for sparks or ribbons, or free
    void RespHeroACGet(const std::vector<NewHero>& heroes);       // drawn from the limited offer
    void RespHeroLotteryGet(const std::vector<NewHero>& heroes);  // drawn from the lottery
    // Called by the guide: shows the hero whom all players have from the start, as if the bell had summoned
    // her.
    void GuideRecruitHero();

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;
    void _closeClickEvt(D_Control* control) override;

private:
    void showMenu();                     // shows the tabs and cards
    void showResults(RecruitDraw draw);  // opens the page for the new heroes
    void showNewHeroes(RecruitDraw draw, const std::vector<NewHero>& heroes);
    void refreshButtons();

    // --- Tabs and cards
    std::vector<RecruitTab> tabs() const;
    void openWantedTab();
    void _updateRecruitTabImg();   // shows the tabs, and the cards of the open one
    void _updateRecruitMenuImg();  // shows the cards of the open tab
    void _TabEvt(D_Control* tab);
    struct Card {
        std::string picture, name, title;
        std::optional<RecruitDraw> draw = {};  // none: the card opens another window
    };
    std::vector<Card> cards() const;
    void showCard(D_Canvas* item, const Card& card);
    void _cardClick(D_Control* item);
    void showTimes();
    void showBalance();             // shows the player's receipts and calling cards
    void _methodClick(D_Control*);  // changes whether heroes arrive as items
    void _updateCreateMethodBtn();
    void _infoClick(D_Control*);  // shows the heroes of the limited offer; on other tabs, help
    void _buyCardsClick(D_Control*);
    void _backClick(D_Control*);

    // --- Payment (HeroRecruitPaying.cpp)
    static bool asItems();           // whether heroes arrive as items in the bag
    void recruit(RecruitDraw draw);  // draws heroes, after a question if need be
    void send(RecruitDraw draw);
    bool hasRoom(RecruitDraw draw);  // whether the player has room for the heroes; if not, tells him

    D_Canvas* m_menu = nullptr;  // contains the cards
    D_ListBox *m_tabs = nullptr, *m_cards = nullptr;
    HeroRecruitResults m_results;

    RecruitTab m_tab = CreditTab;     // the open tab
    RecruitTab m_wanted = CreditTab;  // the tab to open next; that of a special offer may appear only later
    RequestLock m_lock{[this] { refreshButtons(); }, RequestLock::Pays};  // locked during a draw
    bool m_wasFree = false,     // whether a hero was free when the window opened
        m_drewLimited = false;  // whether the limited offer was used since then
    struct Agreed {
        bool toPay = false, toLoseReceipts = false;
    };
    // What the player has agreed to since the login: by draw, and by whether heroes arrive as items.
    std::map<std::pair<RecruitDraw, bool>, Agreed> m_agreed;
};
