// One Drill Yard: the soldiers in training, the kinds that can be trained, and a page about each kind.
#pragma once

#include "Classes/UI/Barracks/SoldierPage.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/Refreshable.h"

class D_Canvas;
class D_ListBox;

class BarracksFrame : public FormBase, public Refreshable {
public:
    BarracksFrame() : FormBase("barracks.xml") {}
    static BarracksFrame* Instance() { return single<BarracksFrame>(); }

    void Show(int32_t barracks);  // id of the building
    void ShowFor(const ScreenTarget& target) override;
    void Refresh() override;
    void Update(float seconds);     // called once a second: updates the times
    void ShowSoldier(int soldier);  // opens the page about a kind, if the yard is shown

    // The guide to the yard calls these two, too.
    void _createSoldierClick(int soldier);  // orders one; while a guide is running, as many as fit
    void _btnSpeedClick(D_Control*);        // offers to finish the whole queue for sparks

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;
    void _closeClickEvt(D_Control* control) override;

private:
    using FormBase::Show;  // private, since the screen needs a building
    enum class Page { List, Soldier };
    void showPage(Page page);
    void fillQueue();
    void fillCards();  // adds a card for each kind
    void addCard(int soldier);
    void markCards();  // shows levels and prices, and greys the kinds that can't be ordered
    bool _checkCreateSoldier(int soldier);  // tells the player why he can't order this kind
    void pay(int soldier, int count);
    int freeSpace() const;

    void _btnCreateSoldierClick(D_Control* card);
    void _btnCreateSoldierKeepClick(D_Control* card);  // called again and again while a finger is held
    void _btnCancelSoldierClick(D_Control* card);
    void _btnInfoSoldierClick(D_Control* button);
    void _btnNextClick(D_Control*);  // shows the player's next yard
    void _btnClick(D_Control*);      // returns to the list

    int32_t m_barracks = 0;
    std::string m_title;  // the title of the page with the list
    D_ListBox *m_queue = nullptr, *m_cards = nullptr;
    SoldierPage m_soldierPage;
    bool m_held = false;    // a held finger has ordered soldiers, so its release is no tap
    bool m_filled = false;  // the held finger has filled the yard
    int m_free = 0;         // free space in the yard, counted down while a finger is held
};
