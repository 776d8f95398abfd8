// The window of the Calling Bell: tabs with the ways to get new heroes, payment (HeroRecruitPaying.cpp), and
// the heroes who have come (HeroRecruitResults.cpp).
#pragma once

#include <array>
#include <vector>

#include "Classes/Logic/Heroes/HeroNews.h"
#include "Classes/Net/RequestLock.h"
#include "Classes/UI/Base/Effects.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/Refreshable.h"

class D_Image;
class D_ListBox;

enum E_HeroFrameRecruitTab {
    RecruitCredit = 0,
    RecruitRibbons = 1,
    RecruitMenu = 3,
    RecruitCards = 4,
    RecruitBoard = 5
};

class HeroFrame_Recruit : public FormBase, public Refreshable {
public:
    HeroFrame_Recruit() : FormBase("heroRecruit.xml") {}
    static HeroFrame_Recruit* Instance() { return single<HeroFrame_Recruit>(); }

    void Show() override;
    void Close(bool animated = false) override;
    // The back button leads to `caller`.
    void ShowHeroRecruitMenu(FormBase* caller);
    void ShowFor(const ScreenTarget& target) override;  // `target.tab` is a RecruitTab; 0: the usual one
    // Sets the tab with which the window opens next time.
    enum RecruitTab {
        LimitedTab = -1,
        LotteryTab = -2,
        CreditTab = 0,
        ChipTab = 1,
        ManualTab = 2,
        HonorTab = 3
    };
    void ShowTabType(RecruitTab tab) { m_wanted = tab; }
    void ChangeTab(E_HeroFrameRecruitTab tab);
    void Update();  // once a second
    void Refresh() override;
    void UpdateRecruitHonorValue();

    // Called at a login: from now on each question about sparks is asked once again.
    void InitFirstData() { m_confirmed = {}; }
    enum Draw { DrawOne, DrawThree, DrawTen };
    void Confirmed(Draw draw, bool items, bool full);
    static void installAnswers();

    // --- Answers of the server
    void SetRecruitOneEnable(bool enabled);
    void InitTabAndMenu();  // called when an offer has begun or ended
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
    // --- Tabs and cards
    std::vector<RecruitTab> tabs() const;
    void _updateRecruitTabImg();
    void _updateRecruitMenuImg();
    void _TabEvt(D_Control* tab);
    struct Card {
        std::string picture, name, title, price, coin;
        int64_t held = 0;
    };
    std::vector<Card> cards() const;
    void showTimes();
    void showBalance();
    void _methodClick(D_Control*);
    void _updateCreateMethodBtn();
    void _infoClick(D_Control*);
    void _buyCardsClick(D_Control*);
    void _backClick(D_Control*);

    // --- Payment (HeroRecruitPaying.cpp)
    enum : uint32_t {
        TextRingOnce = 34499,
        TextRingThreeTimes = 34500,
        TextRingOnceWrapped = 34501,
        TextRingThreeTimesWrapped = 34502
    };
    static bool asItems();  // whether heroes arrive as items in the bag
    void _RecruitEvt(D_Control* card);
    void recruit(Draw draw);
    bool asked(Draw draw, int price, bool extra);
    void send(Draw draw);
    void recruitForHonor();
    void recruitForCards();
    bool _checkHeroGridNum(int heroes, bool limited = false);
    void _againClick(D_Control* button);

    // --- The new heroes (HeroRecruitResults.cpp)
    void showButtons();
    void showSparkButtons(D_Canvas& buttons);
    void showCardButton(D_Canvas& button);
    void showRibbonButton(D_Canvas& canvas);
    void showBoardButton(D_Canvas& button);
    void refreshButtons();
    void showPrice(D_Canvas* button, int64_t price, int64_t owned);
    void emptyCards();
    void showHero(size_t card, const NewHero& hero);
    void showHeroes(const std::vector<NewHero>& heroes);
    void ClearLotteryEffect();
    void play(int effect, D_Control* control);

    D_Canvas *m_menu = nullptr, *m_tabCanvas = nullptr, *m_results = nullptr, *m_board = nullptr;
    D_ListBox *m_tabs = nullptr, *m_cards = nullptr, *m_tiles = nullptr;
    std::array<D_Canvas*, 3> m_heroes{};

    E_HeroFrameRecruitTab m_view = RecruitMenu;
    RecruitTab m_tab = CreditTab, m_wanted = CreditTab;
    RequestLock m_lock{[this] { refreshButtons(); }, RequestLock::Pays};
    bool m_wasFree = false, m_drewLimited = false;  // free hero at opening; limited offer used since
    struct Answers {
        bool plain = false, full = false;
    };
    std::array<std::array<Answers, 2>, 3> m_confirmed{};  // by draw, and by whether heroes arrive as items
    Effects m_effects;
};
