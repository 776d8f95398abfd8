#include "Classes/UI/Coop/CoopLineupPages.h"

#include "Classes/Data/GameStates.h"
#include "Classes/Data/MagicTables.h"
#include "Classes/Data/ModeTables.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Coop/CoopLineup.h"
#include "Classes/Logic/LocalData/UserLocalData.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Base/Colors.h"
#include "Classes/UI/Common/TipFrames.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/base/FormatText.h"

namespace {

UserLocalData& saved() { return *UserLocalData::Instance(); }

}  // namespace

void CoopLineupPages::attach(BaseFrame* frame) {
    const std::string heroes = "CanvsMain.CanvasPageHero.";
    m_frame = frame;
    m_heroes = frame->get<D_Canvas>("CanvsMain.CanvasPageHero");
    m_spells = frame->get<D_Canvas>("CanvsMain.CanvasPageMagic");
    m_picker.attach(
        frame, {.list = heroes + "CanvsBottom.HeroListBox", .filter = heroes + "FilterCanvs.FilterBtn"},
        HeroPicker::slotsOf(m_heroes->Find<D_ListBox>("CanvsTop.SelectedListBox"), int(CoopTeam::Heroes)),
        {.limit = CoopTeam::Heroes});
    m_picker.onChanged([this] { showHeroes(); });
    m_guardian.attach(m_heroes->Find("CanvasProtector"));
    onTap(m_heroes->Find("CanvasSave"), frame, [this] {
        m_heroes->Enable("CanvasSave", false);
        save();
    });
    onTap(m_spells->Find("CanvasSelectMagic.ImgCancel"), frame, [this] { showChosen(0); });
}

void CoopLineupPages::setText() { m_heroes->SetText("CanvasSave.Label", Texts::Save); }

void CoopLineupPages::open() { m_picker.open(saved().heroes(LocalCoop)); }

void CoopLineupPages::save() {
    m_picker.save(LocalCoop);
    saved().FlushData(LocalCoop);
}

void CoopLineupPages::showHeroes() {
    const size_t count = m_picker.chosen().size();
    const bool isComplete = count == CoopTeam::Heroes;
    m_heroes->SetText("HeroLabel", engine::formatText("%d/%d", int(count), int(CoopTeam::Heroes)));
    m_heroes->Find<D_Label>("HeroLabel")->SetColor(isComplete ? White : Red);
    m_heroes->SetText("LabelPowerNum", std::to_string(m_picker.power() / CoopLineup::PowerPart));
    m_heroes->Enable("CanvasSave", isComplete && m_picker.isChanged());
    m_guardian.show(m_picker.heroes(), StateCoopRoom);
}

// Shows the chosen spell. If the player removes it, this only hides it: it stays chosen until he takes
// another one.
void CoopLineupPages::showChosen(int spell) {
    const T_MagicInfo* row = magicTables().GetMagicInfo(uint16_t(spell));
    auto* chosen = m_spells->Find<D_Canvas>("CanvasSelectMagic");
    for (const char* part : {"IconImg", "ImgCancel"}) chosen->Show(part, row);
    if (row) chosen->SetPicture("IconImg", row->ImageIcon);
}

void CoopLineupPages::showSpells() {
    showChosen(saved().GetNumber(LocalCoop));
    const auto spells = teamTables().GetMultiPveMagicIds();
    auto* list = m_spells->Find<D_ListBox>("ListBoxMagicInfo");
    if (list->Count() != int(spells.size())) list->Build(int(spells.size()));
    for (int i = 0; i < list->Count(); ++i) {
        const int spell = spells[size_t(i)].MagicID;
        const T_MagicInfo* row = magicTables().GetMagicInfo(uint16_t(spell));
        const T_MagicLvlInfo* first = magicTables().GetMagicLvlInfo(uint8_t(spell), 1);
        auto* item = list->Data(i)->Find<D_Canvas>("CanvasItem");
        if (row) item->SetPicture("Icon", row->ImageIcon);
        item->SetText("NameLabel", first ? GetTextInfo(uint32_t(first->NameID)) : "");
        item->Show("ImgSelected", saved().GetNumber(LocalCoop) == spell);
        item->RemoveAllEvent();
        onTap(item, m_frame, [=, this] {
            saved().SetNumber(LocalCoop, spell);
            saved().FlushData(LocalCoop);
            showSpells();
        });
        item->Find("LvlUpImg")->RemoveAllEvent();
        onTap(item->Find("LvlUpImg"), m_frame,
              [=] { ResTipInfoPopFrame::Instance()->ShowPveMagicInfo(spell); });
    }
}
