// The page of habits: what certain pets do for the player, which pets each habit needs, and its effect at
// their level.
#include <algorithm>

#include "Classes/Data/PetTables.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/UI/Base/Faces.h"
#include "Classes/UI/Base/ListPosition.h"
#include "Classes/UI/Pets/PetCards.h"
#include "Classes/UI/Pets/PetFrame.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "Classes/Widgets/D_UI.h"
#include "engine/base/FormatText.h"

using namespace engine;

namespace {

// How many pets of a habit, and how many of its levels, the layout has room for.
constexpr size_t InAHabit = 4, LevelRows = 8;
constexpr Color3 Now{219, 100, 28}, Other{137, 106, 62};  // colours of the reached level, and of the others
enum : uint32_t { TextPercent = 113035, TextNumber = 113037 };

// The first pet of a family.
const T_PetInfo* petOf(int mark) {
    for (auto [id, row] : petTables().pets())
        if (row->Mark == mark && row->hero) return row;
    return nullptr;
}

// Returns a text about what the habit brings from this level on.
std::string gain(const T_PetAddLvl& row) {
    if (row.Number1 >= 1) return formatText(GetTextInfo(TextNumber), row.Lv, row.Number1);
    if (row.Number2 > 0) return formatText(GetTextInfo(TextPercent), row.Lv, row.Number2);
    return row.Number3 > 0 ? formatText(GetTextInfo(TextNumber), row.Lv, row.Number3) : "";
}

}  // namespace

void PetFrame::initHabits() {
    find(m_habits, "AddCanvs.AddListBox");
    m_habitPop.attach(this, "AddCanvs.CanvasPop", "AddCanvs.FormCanvs");
}

// Shows one of a habit's pets. It is grey if the player doesn't have it. Returns the player's pet, or null.
static const Hero* showMember(D_Canvas* cell, const T_PetInfo& kind) {
    const Hero* pet = GetMainPlayer()->GetPetDateByMarkId(kind.Mark);
    const T_HeroInfo& shape = pet ? *pet->GetHeroInfo() : *kind.hero;
    cell->SetPicture("Bg_1", petPicture("ui/res/Pet/add_item_ico_%d.png", shape));
    cell->SetPicture("Img", shape.Icon_s);
    cell->SetText("LvlNum", levelTextApart(pet ? int(pet->GetLvl()) : 1));
    for (const char* picture : {"Bg_1", "Img"}) cell->Find<D_Image>(picture)->SetGray(!pet);
    return pet;
}

void PetFrame::_updateAdd() {
    buildInPlace(m_habits, int(petTables().petHabits().size()));
    int at = 0;
    for (auto [id, habit] : petTables().petHabits()) {
        D_Canvas* row = m_habits->Data(at++);
        // The habit works once the player has all of its pets. Its icon is coloured once he has the first one.
        bool hasFirst = false;
        uint32_t lowest = UINT8_MAX;  // the lowest level among the player's pets
        for (size_t i = 0; i < InAHabit; ++i) {
            auto* cell = row->Find<D_Canvas>(formatText("ItemCanvas.Item_%d", int(i) + 1));
            const T_PetInfo* kind = i < habit->Marks.size() ? petOf(habit->Marks[i]) : nullptr;
            cell->setVisible(kind);
            const Hero* pet = kind ? showMember(cell, *kind) : nullptr;
            if (!pet) continue;
            if (i == 0) hasFirst = true;
            lowest = std::min(lowest, pet->GetLvl());
        }
        const int level = hasFirst ? std::max(int(lowest), 1) : 0;
        auto* icon = row->Find<D_Canvas>("IconCanvs");
        icon->SetPicture("Img", habit->Icon);
        for (const char* picture : {"Img", "bkgImg_2"}) icon->Find<D_Image>(picture)->SetGray(!hasFirst);
        icon->SetText("LvlNum", levelTextApart(std::max(level, 1)));
        row->SetText("Name", uint32_t(habit->NameId));
        row->SetText("About", uint32_t(habit->TextId));
        icon->RemoveAllEvent();
        onTap(icon, this, [this, habit = habit, icon, level] { explainHabit(*habit, level, icon); });
    }
}

void PetFrame::explainHabit(const T_PetAddInfo& habit, int level, const D_Control* icon) {
    if (m_habitPop.isShown() && m_habit == &habit) return;
    m_habit = &habit;
    D_Canvas* pop = m_habitPop.canvas();
    pop->SetText("Label", uint32_t(habit.NameId));
    const T_PetAddLvl* now = level ? petTables().GetPetAddLvl(habit.ID, uint8_t(level)) : nullptr;
    for (size_t i = 0; i < LevelRows; ++i) {
        auto* label = pop->Find<D_Label>(formatText("Label_%d", int(i) + 1));
        const T_PetAddLvl* row = i < habit.Levels.size() ? &habit.Levels[i] : nullptr;
        label->setVisible(row);
        if (!row) continue;
        label->SetFontSize(uiScaled(row == now ? 22 : 18));
        label->SetColor(row == now ? Now : Other);
        label->SetText(gain(*row));
    }
    m_habitPop.showBelow(icon);
}
