/*
 * Shows which key a find on the map needs, how many the player holds, and uses one when the button
 * is tapped. `ShowFor` stores only the cell; the other functions get the find through `event`,
 * which looks it up on every call. It can therefore turn null while the window is open, and each
 * function that needs it checks this first.
 */
#include "Classes/UI/SandTable/STL_EventInfoFrame.h"

#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/Bag/ItemUse.h"
#include "Classes/Logic/SandTable/PuzzlePlayer.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/Base/Colors.h"
#include "Classes/Widgets/D_Label.h"
#include "engine/base/FormatText.h"

namespace {

enum : uint32_t {
    TextFind = 34320,
    TextNeeds = 34358,
    TextOr = 34361,
    TextNoKey = 34362,
    TextCopperKey = 34363,
    TextSilverKey = 34364,
    TextGoldKey = 34365
};

struct Key {
    int item;  // id of the item
    const char* picture;
    uint32_t name;
};
constexpr Key keys[] = {{CopperKey, "ui/res/smain/copperkey.png", TextCopperKey},
                        {SilverKey, "ui/res/smain/silverkey.png", TextSilverKey},
                        {GoldKey, "ui/res/smain/goldkey.png", TextGoldKey}};

}  // namespace

void STL_EventInfoFrame::ShowFor(const ScreenTarget& target) {
    m_cell = target.id;
    if (event()) Show();
}

const T_STL_Event* STL_EventInfoFrame::event() const {
    const SandTableField* field = GetPuzzlePlayer()->GetField(m_cell);
    // A find counts only while its field is active; otherwise the result is the same as for a
    // missing field.
    return field && field->IsActive() ? field->event() : nullptr;
}

void STL_EventInfoFrame::_initUI() {
    FormBase::_initUI();
    onClick("SubMitCanvas", [this] { unlock(); });
}

void STL_EventInfoFrame::_setText() {
    FormBase::_setText();
    SetTitle(GetTextInfo(TextFind));
    setText("CanvasMain.LabelTag", TextNeeds);
    setText("CanvasMain.CanvasItems.OrLabel_1", TextOr);
}

void STL_EventInfoFrame::_initData() {
    FormBase::_initData();
    if (!event()) return;
    const int needed = event()->Condition_Item;
    for (const Key& key : keys) {
        // An item that isn't in `keys` matches nothing, so pictures, name and title stay as they
        // were.
        if (key.item != needed) continue;
        setPicture("CanvasMain.CanvasItems.ItemCanvs1.ImgIcon", key.picture);
        setText("CanvasMain.CanvasItems.ItemCanvs1.LabelName", key.name);
        setPicture("SubMitCanvas.Image", key.picture);
        SetTitle(GetTextInfo(key.name));
    }
    // Holding three keys gives "1/3", and one key is already enough for the colour.
    const int held = CItemMgr::Instance()->GetItemNumByID(uint16_t(needed));
    auto* label = get<D_Label>("SubMitCanvas.Label");
    label->SetText(engine::formatText("1/%d", held));  // the player needs one
    label->SetColor(enoughColor(held > 0));
}

void STL_EventInfoFrame::unlock() {
    // The find may have gone since the window opened; then there is nothing left to unlock.
    if (!event()) return Close();
    const int error = playerItemUse->CheckUseItemValid(event()->Condition_Item);
    // A missing key gets its own message here. Other errors are left to the general item messages,
    // and only 0 leads on to the request.
    if (error == UseNotOwned) return say(TextNoKey);
    if (error) return playerItemUse->AlertUseItemError(error, this);
    RequestGetSandTableEvent();
    Close();
}
