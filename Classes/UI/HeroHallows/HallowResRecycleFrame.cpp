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

constexpr int Relics = 6;
enum : uint32_t {
    TextYouGetBack = 34971,
    TextNothing = 34973,
    TextAboutRelics = 125506,
    TextGiveBack = 991497
};

int64_t amount() { return Player_Res::Instance()->recycled; }

}  // namespace

void HallowResRecycleFrame::_initUI() {
    FormBase::_initUI();
    m_tip.attach(get<D_Canvas>("MainCanvs.InfoCanvas"), {.label = "TipLabel", .text = "ScrollTipLabel"});
    for (int relic = 1; relic <= Relics; ++relic) {
        const std::string cell = formatText("MainCanvs.EquipCanvs.Hallow%d", relic);
        get(cell)->setTag(relic);
        if (const T_Hallow* row = heroBonusTables().GetHallowInfoByID(uint8_t(relic)))
            setPicture(cell + ".Img", row->Icon);
    }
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
        const HallowEquipment* worn = nullptr;
        for (uint8_t equipment : HeroHallows::owned()) {
            const HallowEquipment* row = heroBonusTables().GetHallowEqptInfo(equipment);
            if (!worn && row && row->hallow->Id == relic) worn = row;
        }
        const std::string cell = formatText("MainCanvs.EquipCanvs.Hallow%d", relic);
        setText(cell + ".Label", worn ? levelText(worn->step) : "");
        get<D_Image>(cell + ".Img")->SetGray(!worn);
    }
}

void HallowResRecycleFrame::updateBottom() {
    setText("MainCanvs.BottomCanvs.ResCanvs1.NumLabel", std::to_string(amount()));
    get<D_Image>("MainCanvs.BottomCanvs.GetCanvs.bkg")->SetGray(!amount());
}

void HallowResRecycleFrame::recycle() {
    if (!amount()) return say(TextNothing);
    if (IsPlayerResFull(Resource::Thanks, amount())) return say(Texts::NoStoreRoom);
    Alerts::ask(AlertRecycleRelics, {amount()}, this);
}
