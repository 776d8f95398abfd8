/*
 * Lets a ribbon fly in and then reveals the finished soul arm. `RespAdvanceSuccess` stores the id
 * and opens the screen, `_initData` starts the flight, and the last action of the flight calls
 * `showFinished`, which fills the main canvas. A tap on the shade closes the screen and returns to
 * the soul arm's upgrade tab.
 */
#include "Classes/UI/SoulArms/SoulArmsPromotionEffectFrame.h"

#include "Classes/Data/Gear.h"
#include "Classes/Net/SoulArmsRecords.h"
#include "Classes/UI/SoulArms/SoulArmsCards.h"
#include "Classes/UI/SoulArms/SoulArmsInfoFrame.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_UI.h"
#include "engine/actions/Actions.h"

using namespace engine;

namespace {

constexpr int PromotionEffect = 144;
enum : uint32_t {
    TextNow = 117761,
    TextSixValues = 117762,
    TextTapToComeBack = 117764,
    TextFinished = 117777
};

// The part of the layout that appears when the ribbon has arrived.
const std::string MainCanvas = "CanvasSuccess.CanvasMain";

}  // namespace

SoulArmsPromotionEffectFrame::SoulArmsPromotionEffectFrame() : BaseFrame("SoulArmsPromotionEffect.xml") {
    m_bCenter = m_bMutex = m_bShade = true;
}

void SoulArmsPromotionEffectFrame::RespAdvanceSuccess(const SoulArmsInfoNode& arms) {
    // Keeps the id rather than the reference, since the soul arm is needed again when the ribbon
    // arrives and when the player taps.
    m_id = arms.id;
    openOrUpdate();
}

void SoulArmsPromotionEffectFrame::Close(bool animated) {
    m_effect.stop();
    BaseFrame::Close(animated);
}

void SoulArmsPromotionEffectFrame::_initUI() {
    BaseFrame::_initUI();
    m_ribbon = get("CanvasSuccess.movebg");
    onClick("CanvasShade.ShadeBg", [this] {
        Close();
        SoulArmsInfoFrame::Instance()->ShowSoulArmsUpdateInfo(soulArmsKind(m_id), SoulArmsTabUpgrade);
    });
}

void SoulArmsPromotionEffectFrame::_setText() {
    BaseFrame::_setText();
    const std::pair<const char*, uint32_t> texts[] = {{".TipLabel", TextTapToComeBack},
                                                      {".UpgradeLabel", TextFinished},
                                                      {".Tip1Label", TextNow},
                                                      {".Tip2Label", TextSixValues}};
    for (auto [label, text] : texts) setText(MainCanvas + label, text);
}

void SoulArmsPromotionEffectFrame::_initData() {
    BaseFrame::_initData();
    // Duration of the ribbon's flight, and its length in units of layouts.
    constexpr float seconds = 0.2f, distance = 500;
    const float way = onwards(uiScaled(distance));
    auto* ribbon = get<D_Image>("CanvasSuccess.movebg");
    // If the screen is opened again during a flight, the old actions would move the ribbon further
    // and call `showFinished` too early.
    ribbon->stopActions();
    // Starts from the remembered place, not from where the ribbon is now. As the flight covers the
    // same `way`, it ends at `m_ribbon` even after an interrupted one.
    ribbon->setPosition(m_ribbon.at() - Point{way, 0});
    ribbon->setOpacity(0);
    show(MainCanvas, false);
    m_effect.play(PromotionEffect, get("CanvasSuccess.CanvasPlay"));
    // The flight and the fading in run together for 0.2 seconds; the call waits for both.
    ribbon->run(
        Sequence::create({Together::create({MoveBy::create(seconds, {way, 0}), FadeIn::create(seconds)}),
                          Call::create(bind(this, [this] { showFinished(); }))}));
}

void SoulArmsPromotionEffectFrame::showFinished() {
    show(MainCanvas);
    const SoulArmsBaseInfo* kind = soulArmsKind(m_id);
    if (!kind) return;
    for (const char* icon : {".IconImg", ".IconImg2"}) setPicture(MainCanvas + icon, kind->Image);
    setText(MainCanvas + ".NameLabel", uint32_t(kind->NameId));
}
