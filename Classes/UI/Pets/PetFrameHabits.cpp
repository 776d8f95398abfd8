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

constexpr int InAHabit = 4, LevelRows = 8;
constexpr Color3 Now{219, 100, 28}, Other{137, 106, 62};
enum : uint32_t { TextPercent = 113035, TextNumber = 113037 };

// The first pet of a family.
const T_PetInfo* petOf(int mark) {
    for (auto [id, row] : petTables().pets())
        if (row->Mark == mark && row->hero) return row;
    return nullptr;
}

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

void PetFrame::_updateAdd() {
    petTables().GetPetAddInfo(0);  // loads the table
    buildInPlace(m_habits, int(petTables().petHabits().size()));
    int at = 0;
    for (auto [id, habit] : petTables().petHabits()) {
        D_Canvas* row = m_habits->Data(at++);
        uint32_t level = UINT8_MAX;
        bool begun = false;  // whether the player has the habit's first pet
        for (int i = 0; i < InAHabit; ++i) {
            auto* cell = row->Find<D_Canvas>(formatText("ItemCanvas.Item_%d", i + 1));
            const T_PetInfo* kind =
                size_t(i) < habit->Marks.size() ? petOf(habit->Marks[size_t(i)]) : nullptr;
            cell->setVisible(kind);
            if (!kind) continue;
            const Hero* pet = GetMainPlayer()->GetPetDateByMarkId(kind->Mark);
            const T_HeroInfo& shown = pet ? *pet->GetHeroInfo() : *kind->hero;
            cell->SetPicture("Bg_1", petPicture("ui/res/Pet/add_item_ico_%d.png", shown));
            cell->SetPicture("Img", shown.Icon_s);
            cell->SetText("LvlNum", levelTextApart(pet ? int(pet->GetLvl()) : 1));
            for (const char* picture : {"Bg_1", "Img"}) cell->Find<D_Image>(picture)->SetGray(!pet);
            begun |= !i && pet;
            if (pet) level = std::min(level, pet->GetLvl());
        }
        const int shown = begun ? std::max(int(level), 1) : 1;
        auto* icon = row->Find<D_Canvas>("IconCanvs");
        icon->SetPicture("Img", habit->Icon);
        icon->Find<D_Image>("Img")->SetGray(!begun);
        icon->Find<D_Image>("bkgImg_2")->SetGray(!begun);
        icon->SetText("LvlNum", levelTextApart(shown));
        row->SetText("Name", uint32_t(habit->NameId));
        row->SetText("About", uint32_t(habit->TextId));
        icon->RemoveAllEvent();
        onTap(icon, this,
              [this, habit = habit, icon, level = begun ? shown : 0] { explainHabit(*habit, level, icon); });
    }
}

void PetFrame::explainHabit(const T_PetAddInfo& habit, int level, const D_Control* icon) {
    if (m_habitPop.isShown() && m_habit == &habit) return;
    m_habit = &habit;
    D_Canvas* pop = m_habitPop.canvas();
    pop->SetText("Label", uint32_t(habit.NameId));
    const T_PetAddLvl* now = level ? petTables().GetPetAddLvl(habit.ID, uint8_t(level)) : nullptr;
    for (int i = 0; i < LevelRows; ++i) {
        auto* label = pop->Find<D_Label>(formatText("Label_%d", i + 1));
        const T_PetAddLvl* row = size_t(i) < habit.Levels.size() ? &habit.Levels[size_t(i)] : nullptr;
        label->setVisible(row);
        if (!row) continue;
        label->SetFontSize(uiScaled(row == now ? 22 : 18));
        label->SetColor(row == now ? Now : Other);
        label->SetText(gain(*row));
    }
    m_habitPop.showBelow(icon);
}
