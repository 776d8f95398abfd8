// The layout editor's screen: the box of buildings that aren't on the map, the player's saved layouts, and
// the buttons for a chosen building.
#pragma once

#include "Classes/UI/Base/PlayerInfoFrame.h"
#include "Classes/UI/Base/Refreshable.h"
#include "Classes/UI/HomeLayout/StoreBox.h"

class Building;

// The buttons for a chosen building. `EditPutBack` moves it to the box, `EditDelete` removes an obstacle.
enum E_EditBtnFuncType { EditPutBack = 1, EditSelectRow = 2, EditRotateRow = 3, EditDelete = 4 };

class EditFrame : public PlayerInfoFrame, public Refreshable {
public:
    static EditFrame* Instance() { return single<EditFrame>(); }

    // Updates the buttons for removing and clearing, the mark of the chosen layout, and the box of stored
    // buildings.
    void Refresh() override;
    // Updates the buttons for the chosen building.
    void RefreshTipBtn(bool animated);

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;

private:
    friend class BaseFrame;
    EditFrame() : PlayerInfoFrame("Edit.xml") {}

    std::vector<D_Control*> tipButtonsFor(const Building& building);
    void showHint();
    void foldBox(bool folded);
    void scrollMap(bool up);
    void _clearClick(D_Control*);   // moves all buildings to the box
    void _removeClick(D_Control*);  // turns `EditPlayer::SetRemoving` on or off
    void switchTo(int slot);
    void _cloudClick(D_Control*);  // opens the backup of the layouts
    void _exitClick(D_Control*);
    void _tipClick(D_Control* button);

    StoreBox m_box;
    bool m_folded = true;            // whether the box is folded
    std::vector<D_Control*> m_tips;  // the buttons that are shown for the chosen building
};
