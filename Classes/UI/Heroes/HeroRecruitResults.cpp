#include "Classes/UI/Heroes/HeroRecruitResults.h"

#include <algorithm>
#include <numeric>
#include <utility>

#include "Classes/Data/HeroGrowthTables.h"
#include "Classes/Data/HeroTables.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Guide/StepManager.h"
#include "Classes/Logic/Heroes/HeroRecruits.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/scene/effect/EffectPlayer2.h"
#include "Classes/Net/RecruitRecords.h"
#include "Classes/Platform/base/Guided.h"
#include "Classes/Platform/device/AudioManager.h"
#include "Classes/UI/Base/Colors.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Heroes/HeroLists.h"
#include "Classes/UI/Heroes/Porches.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/actions/Actions.h"
#include "engine/base/FormatText.h"

using namespace engine;

namespace {

constexpr int JumpEffect = 2909;
// Effects of a new hero on the stage and on the board. `Light` is that of the lowest quality; the next ones
// follow.
constexpr int StageLight = 2, StageGlitter = 27, BoardEffect = 241, TileLight = 237, TileGlitter = 240;
enum : uint32_t { TextHonorCount = 36541, TextNextPrice = 91002, TextNewHero = 991498 };
constexpr size_t Middle = 1;         // the place of a single hero on the stage
constexpr float StandsAfter = 0.8f;  // seconds until the player sees which hero it is

// The hero as he is shown: without a skin.
const T_HeroInfo* shownHero(uint16_t kind) {
    const int32_t changed = heroSkinTables().GetHeroSkinChangeId(kind);
    return heroTables().GetHeroInfo(changed > 0 ? uint16_t(changed) : kind);
}

}  // namespace

void HeroRecruitResults::attach(FormBase* frame, std::function<void(RecruitDraw)> again) {
    m_stage = frame->get<D_Canvas>("HeroRecruiCanvs");
    m_board = frame->get<D_Canvas>("InfoLotteryCanvs");
    m_tiles = m_board->Find<D_ListBox>("HeroLotteryListBox");
    for (size_t i = 0; i < m_heroes.size(); ++i)
        m_heroes[i] = m_stage->Find<D_Canvas>("InfoCanvs.RecruitInfo_" + std::to_string(i + 1));
    const std::pair<RecruitDraw, const char*> buttons[] = {
        {DrawOne, "HeroRecruiCanvs.RecruitCanvs.CashCanvs.OnceCanvs"},
        {DrawThree, "HeroRecruiCanvs.RecruitCanvs.CashCanvs.MultCanvs"},
        {DrawTen, "InfoLotteryCanvs.LotteryCanvs"},
        {DrawForCards, "HeroRecruiCanvs.RecruitCanvs.CashCanvs.LimitCanvs"},
        {DrawForRibbons, "HeroRecruiCanvs.RecruitCanvs.HonorCanvs.HonorOnceCanvs"}};
    for (const auto& [draw, path] : buttons) {
        m_buttons[draw] = frame->get<D_Canvas>(path);
        onTap(m_buttons[draw], frame, [again, draw = draw] { again(draw); });
    }
}

void HeroRecruitResults::open(RecruitDraw draw) {
    stopEffects();
    m_open = true;
    m_draw = draw;
    m_board->setVisible(draw == DrawTen);
    m_stage->setVisible(draw != DrawTen);
    if (draw != DrawTen) emptyStage();
    showButtons();
}

void HeroRecruitResults::close() {
    stopEffects();
    m_open = false;
    m_board->setVisible(false);
    m_stage->setVisible(false);
}

void HeroRecruitResults::showHeroes(const std::vector<NewHero>& heroes) {
    if (m_draw == DrawTen)
        showOnBoard(heroes);
    else
        showOnStage(heroes);
}

// --- The buttons

void HeroRecruitResults::showMethod(bool asItems) {
    m_stage->Show("TipName", asItems);
    // Unless heroes arrive as items, the buttons are in the quiet colour, since the player should first look
    // at the new heroes.
    const char* picture = asItems ? "ui/base/button_danger.png" : "ui/base/button_quiet.png";
    for (RecruitDraw draw : {DrawOne, DrawThree, DrawTen, DrawForRibbons})
        m_buttons[draw]->Find<D_Image>("BkImg")->SetBackground(ImgFile, picture);
}

void HeroRecruitResults::showButton(D_Canvas& button, RecruitDraw draw) {
    const RecruitOffer offer = recruitOffer(draw);
    button.SetText("NumLabel", std::to_string(offer.price));
    button.Find<D_Label>("NumLabel")->SetColor(offer.isTooDear() ? Red : White);
    button.Find<D_Image>("BkImg")->SetGray(offer.isTooDear());
    button.SetTouchEnable(!offer.isTooDear());
    switch (draw) {
        case DrawOne:
            button.Show("NumLabel", !offer.free);
            button.Show("CashImg", !offer.free);
            button.Show("FreeLabel", offer.free);
            return button.SetText("TimesLabel", TextRingOnce);
        case DrawThree: return button.SetText("TimesLabel", TextRingThreeTimes);
        case DrawTen: button.SetPicture("CashImg", offer.coin); return button.SetText("TimesLabel", "x10");
        case DrawForCards: return button.SetText("TimesLabel", timesText(offer.heroes));
        case DrawForRibbons:
            if (offer.ended) {
                button.Find<D_Image>("BkImg")->SetGray(true);
                button.Find<D_Label>("NumLabel")->SetColor(White);
            }
            button.SetTouchEnable(true);  // always enabled, since a tap tells the player what is missing
    }
}

// Shows the buttons for the same kind of draw only.
void HeroRecruitResults::showButtons() {
    for (auto [draw, button] : m_buttons) showButton(*button, draw);
    // While a guide runs, these buttons wouldn't work.
    const bool sparks = isUsual(m_draw) && !StepManager::Instance()->IsRunning();
    m_buttons[DrawOne]->setVisible(sparks);
    m_buttons[DrawThree]->setVisible(sparks);
    m_buttons[DrawForCards]->setVisible(m_draw == DrawForCards);
    m_stage->Show("RecruitCanvs.HonorCanvs", m_draw == DrawForRibbons);
    m_stage->Show("HonorCanvs", m_draw == DrawForRibbons);
    const int price = playerRecruits->honorPrice(), next = playerRecruits->honorPrice(1);
    m_stage->SetText("RecruitCanvs.HonorCanvs.HonorTipCanvs.TipLabel",
                     next > price ? formatText(GetTextInfo(TextNextPrice), next) : "");
}

void HeroRecruitResults::showRibbons() {
    m_stage->SetText("HonorCanvs.CountLabel",
                     formatText(GetTextInfo(TextHonorCount), int(playerRecruits->honorRecruits),
                                heroCampTables().GetHeroDrawMaxHonorCount()));
    m_stage->SetText("HonorCanvs.Label", std::to_string(GetMainPlayer()->GetHonorPoint()));
}

// --- The stage on which the new heroes appear

void HeroRecruitResults::emptyStage() {
    m_stage->stopActions();
    m_stage->Show("RecruitCanvs", true);
    m_stage->Show("PorchCanvs", false);
    auto* light = m_stage->Find<D_Image>("Light");
    light->stopActions();
    light->setOpacity(0);
    for (D_Canvas* card : m_heroes) {
        card->stopActions();
        card->setVisible(card == m_heroes[Middle]);
        card->Find<D_Image>("BkImg")->SetImage("ui/res/soldier/soldier_img_bk.png");
        for (const char* part : {"HeroImg", "TitleCanvs", "NewCanvs", "SoulStoneCanvs"})
            card->Find(part)->setVisible(false);
    }
}

void HeroRecruitResults::showHero(size_t place, const NewHero& hero) {
    const T_HeroInfo* kind = shownHero(hero.kind);
    if (!kind) return;
    D_Canvas* card = m_heroes[place];
    card->setVisible(true);
    card->Find<D_Image>("BkImg")->SetImage(GetHeroStageLightResourse(kind->Quality, kind->Awake));
    card->Find<D_Label>("TitleCanvs.NameLabel")->SetTextId(uint32_t(kind->NameID));
    card->Find<D_Image>("TitleCanvs.CareerImg")->ClearImage();
    card->run(
        Sequence::create({Delay::create(StandsAfter), Call::create(bind(card, [card, fresh = !hero.chips] {
                              card->Show("TitleCanvs", true);
                              card->Show("NewCanvs", fresh);
                          }))}));
    auto* light = m_stage->Find<D_Image>("Light");
    if (!light->getOpacity())
        light->run(Sequence::create({Delay::create(StandsAfter / 2), FadeIn::create(0.4f)}));
    card->Find<D_Image>("NewCanvs.Img")->SetImage(GetHeroFlagResource(kind->Quality));
    card->Find<D_Label>("NewCanvs.Label")->SetTextId(TextNewHero);
    card->Find("SoulStoneCanvs")->setVisible(hero.chips > 0);
    card->Find<D_Label>("SoulStoneCanvs.Label")->SetText(timesText(hero.chips));
    m_effects.add(StageLight + kind->Quality, card);
    if (kind->Quality == QualityPurple && !kind->UnFight) m_effects.add(StageGlitter, card);

    auto* figure = card->Find<D_Image>("HeroImg");
    figure->stopActions();
    figure->setVisible(true);
    figure->SetImage(kind->Icon_a);
    figure->setAnchor({0.5f, 0});
    figure->setScale(0.2f);
    figure->setOpacity(0);
    constexpr float wait = 0.2f;
    figure->run(Sequence::create({Delay::create(wait), ScaleTo::create(0.3f, 1, 1)}));
    figure->run(Sequence::create({Delay::create(wait), FadeIn::create(0.8f)}));
}

// Shows new heroes: a single one in the middle, several one after the other, the most precious last.
void HeroRecruitResults::showOnStage(const std::vector<NewHero>& heroes) {
    const bool anyFights = std::ranges::any_of(heroes, [](const NewHero& hero) {
        const T_HeroInfo* kind = heroTables().GetHeroInfo(hero.kind);
        return kind && !kind->UnFight;
    });
    // The first guides lead to a porch without this button.
    const bool porch = anyFights && !GetMainPlayer()->heroesAsItems && !isGuided() && Porches::haveRoom();
    constexpr float apart = 0.9f;
    const size_t shown = std::min(heroes.size(), m_heroes.size());
    // The buttons appear once all heroes are shown.
    m_stage->Show("RecruitCanvs", false);
    m_stage->run(Sequence::create({Delay::create(StandsAfter + apart * float(std::max<size_t>(shown, 1) - 1)),
                                   Call::create(bind(m_stage, [this, porch] {
                                       m_stage->Show("RecruitCanvs", true);
                                       m_stage->Show("PorchCanvs", porch);
                                   }))}));
    if (heroes.size() == 1) return showHero(Middle, heroes[0]);
    std::vector<size_t> places(shown);
    std::iota(places.begin(), places.end(), 0);
    std::ranges::stable_sort(places, {}, [&](size_t place) {
        const T_HeroInfo* kind = shownHero(heroes[place].kind);
        return kind ? kind->Quality : 0;
    });
    float wait = 0;
    for (size_t place : places) {
        m_heroes[place]->setVisible(true);
        m_heroes[place]->run(Sequence::create(
            {Delay::create(std::exchange(wait, wait + apart)),
             Call::create(
                 bind(m_heroes[place], [=, this, hero = heroes[place]] { showHero(place, hero); }))}));
    }
}

// --- The board, which shows up to ten new heroes at once

void HeroRecruitResults::showOnBoard(const std::vector<NewHero>& heroes) {
    m_board->markAsNew();
    m_effects.add(BoardEffect, m_board);
    constexpr int rows = 5, perRow = 2;
    m_tiles->Build(rows);
    for (int i = 0; i < rows * perRow; ++i) {
        auto* tile = m_tiles->Data(i / perRow)->Find<D_Canvas>("HeroCanvs_" + std::to_string(i % perRow + 1));
        const T_HeroInfo* kind = size_t(i) < heroes.size() ? shownHero(heroes[size_t(i)].kind) : nullptr;
        tile->setVisible(kind);
        if (!kind) continue;
        tile->setTag(kind->Id);
        tile->Find<D_Label>("LvlLabel")->SetTextId(uint32_t(kind->NameID));
        tile->Find<D_Image>("IconImg")->SetImage(kind->Icon_s);
        m_effects.add(TileLight + kind->Quality, tile);
        if (kind->Quality != QualityPurple) continue;
        m_effects.add(TileGlitter, tile);
        EffectPlayer2::GetInstance()->Play(tile->Find("IconImg"), JumpEffect, 0);
    }
}

// --- Effects

void HeroRecruitResults::stopEffects() {
    m_effects.stop();
    for (int i = 0; i < m_tiles->Count(); ++i)
        for (const char* tile : {"HeroCanvs_1.IconImg", "HeroCanvs_2.IconImg"}) {
            D_Control* picture = m_tiles->Data(i)->Find(tile);
            EffectPlayer2::GetInstance()->Stop(picture);
            picture->setScale(1);
        }
}
