#include "Classes/UI/HeroHallows/HallowResRecycleFrame.h"

#include "Classes/Data/HeroGrowthTables.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/HeroHallows/HeroHallows.h"
#include "Classes/Logic/Player/Player_Res.h"
#include "Classes/Platform/base/Alerts.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/Widgets/D_Canvas.h"
#include "Classes/Widgets/D_Image.h"
#include "engine/base/FormatText.h"

using namespace engine;

namespace {

constexpr int Relics = 6;  // cells in the layout, for the relics 1 to 6
enum : uint32_t {
    TextYouGetBack = 34971,
    TextNothing = 34973,
    TextAboutRelics = 125506,
    TextGiveBack = 991497
};

// The thanks that the player gets back.
int64_t thanks() { return Player_Res::Instance()->recycled; }

std::string cellOf(int relic) { return formatText("MainCanvs.EquipCanvs.Hallow%d", relic); }

// Returns the level of the player's relic with this number; null: he doesn't have it.
const HallowEquipment* ownedLevel(int relic) {
    for (uint8_t equipment : HeroHallows::owned()) {
        const HallowEquipment* level = heroBonusTables().GetHallowEqptInfo(equipment);
        if (level && level->hallow->Id == relic) return level;
    }
    return nullptr;
}

}  // namespace

void HallowResRecycleFrame::_initUI() {
    FormBase::_initUI();
    m_tip.attach(get<D_Canvas>("MainCanvs.InfoCanvas"), {.label = "TipLabel", .text = "ScrollTipLabel"});
    for (int relic = 1; relic <= Relics; ++relic) {
        get(cellOf(relic))->setTag(relic);
        if (const T_Hallow* row = heroBonusTables().GetHallowInfoByID(uint8_t(relic)))
            setPicture(cellOf(relic) + ".Img", row->Icon);
    }
    // `_IconClick` explains the resource with this id.
    get("MainCanvs.BottomCanvs.ResCanvs1.ImgRes")->setTag(Resource::Thanks);
    onClick("MainCanvs.BottomCanvs.ResCanvs1.ImgRes", &HallowResRecycleFrame::_IconClick, Silent);
    onClick("MainCanvs.BottomCanvs.GetCanvs", [this] { recycle(); });
}

void HallowResRecycleFrame::_setText() {
    FormBase::_setText();
    SetTitle(GetTextInfo(Texts::Relics));
    m_tip.SetText(GetTextInfo(TextAboutRelics));
    setText("MainCanvs.BottomCanvs.TipLabel", TextYouGetBack);
    setText("MainCanvs.BottomCanvs.GetCanvs.Label", TextGiveBack);
}

void HallowResRecycleFrame::_initData() {
    FormBase::_initData();
    Refresh();
}

void HallowResRecycleFrame::Refresh() {
    if (!IsShow()) return;
    updateHallow();
    updateBottom();
}

void HallowResRecycleFrame::updateHallow() {
    for (int relic = 1; relic <= Relics; ++relic) {
        const HallowEquipment* level = ownedLevel(relic);
        setText(cellOf(relic) + ".Label", level ? levelText(level->step) : "");
        get<D_Image>(cellOf(relic) + ".Img")->SetGray(!level);
    }
}

void HallowResRecycleFrame::updateBottom() {
    setText("MainCanvs.BottomCanvs.ResCanvs1.NumLabel", std::to_string(thanks()));
    get<D_Image>("MainCanvs.BottomCanvs.GetCanvs.bkg")->SetGray(!thanks());
}

void HallowResRecycleFrame::recycle() {
    if (!thanks()) return say(TextNothing);
    if (IsPlayerResFull(Resource::Thanks, thanks())) return say(Texts::NoStoreRoom);
    Alerts::ask(AlertRecycleRelics, {thanks()}, this);
}
