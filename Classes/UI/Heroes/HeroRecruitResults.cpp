#include "Classes/UI/Heroes/HeroRecruitResults.h"

#include <algorithm>
#include <numeric>
#include <string>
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

// Effects of a new hero on the stage and on the board. `Light` is that of the lowest quality; the next ones
// follow.
constexpr int StageLight = 2, StageGlitter = 27, BoardEffect = 241, TileLight = 237, TileGlitter = 240;
constexpr int JumpEffect = 2909, JumpSettings = 0;  // of EffectPlayer2: purple heroes jump on the board
enum : uint32_t { TextHonorCount = 36541, TextNextPrice = 91002, TextNewHero = 991498 };
constexpr size_t Middle = 1;        // the place of a single hero on the stage
constexpr float NamedAfter = 0.8f;  // seconds until the name of a hero on the stage appears
constexpr int BoardColumns = 5, TilesPerColumn = 2;

// The hero as this page shows him: without a skin. Null if he is unknown.
const T_HeroInfo* shownHero(uint16_t kind) {
    const int32_t withoutSkin = heroSkinTables().GetHeroSkinChangeId(kind);
    return heroTables().GetHeroInfo(withoutSkin > 0 ? uint16_t(withoutSkin) : kind);
}

// Shows a hero's picture, which grows from the ground and fades in.
void growIn(D_Image* figure, const std::string& picture) {
    constexpr float wait = 0.2f;
    figure->stopActions();
    figure->setVisible(true);
    figure->SetImage(picture);
    figure->setAnchor({0.5f, 0});
    figure->setScale(0.2f);
    figure->setOpacity(0);
    figure->run(Sequence::create({Delay::create(wait), ScaleTo::create(0.3f, 1, 1)}));
    figure->run(Sequence::create({Delay::create(wait), FadeIn::create(0.8f)}));
}

}  // namespace

void HeroRecruitResults::attach(FormBase* frame, std::function<void(RecruitDraw)> again) {
    m_stage = frame->get<D_Canvas>("HeroRecruiCanvs");
    m_board = frame->get<D_Canvas>("InfoLotteryCanvs");
    m_tiles = m_board->Find<D_ListBox>("HeroLotteryListBox");
    for (size_t i = 0; i < m_places.size(); ++i)
        m_places[i] = m_stage->Find<D_Canvas>("InfoCanvs.RecruitInfo_" + std::to_string(i + 1));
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
    // at the new heroes. The button for cards always has this colour.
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

// Only the buttons for the same kind of draw are visible. The button for ten heroes is a part of the board.
void HeroRecruitResults::showButtons() {
    for (auto [draw, button] : m_buttons) showButton(*button, draw);
    // While a guide runs, the usual draws don't work here.
    const bool usual = isUsual(m_draw) && !StepManager::Instance()->IsRunning();
    m_buttons[DrawOne]->setVisible(usual);
    m_buttons[DrawThree]->setVisible(usual);
    m_buttons[DrawForCards]->setVisible(m_draw == DrawForCards);
    m_stage->Show("RecruitCanvs.HonorCanvs", m_draw == DrawForRibbons);
    m_stage->Show("HonorCanvs", m_draw == DrawForRibbons);
    const int price = playerRecruits->honorPrice(), next = playerRecruits->honorPrice(1);
    m_stage->SetText("RecruitCanvs.HonorCanvs.HonorTipCanvs.TipLabel",
                     next > price ? formatText(GetTextInfo(TextNextPrice), next) : "");
}

void HeroRecruitResults::disableButtons() {
    for (auto [draw, button] : m_buttons) {
        button->Find<D_Image>("BkImg")->SetGray(true);
        button->SetTouchEnable(false);
    }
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
    for (D_Canvas* place : m_places) {
        place->stopActions();
        place->setVisible(place == m_places[Middle]);
        place->Find<D_Image>("BkImg")->SetImage("ui/res/soldier/soldier_img_bk.png");
        for (const char* part : {"HeroImg", "TitleCanvs", "NewCanvs", "SoulStoneCanvs"})
            place->Find(part)->setVisible(false);
    }
}

void HeroRecruitResults::showHero(size_t place, const NewHero& hero) {
    const T_HeroInfo* kind = shownHero(hero.kind);
    if (!kind) return;
    D_Canvas* card = m_places[place];
    card->setVisible(true);
    card->Find<D_Image>("BkImg")->SetImage(GetHeroStageLightResourse(kind->Quality, kind->Awake));
    card->Find<D_Label>("TitleCanvs.NameLabel")->SetTextId(uint32_t(kind->NameID));
    card->Find<D_Image>("TitleCanvs.CareerImg")->ClearImage();
    const auto showName = [card, isNew = !hero.chips] {
        card->Show("TitleCanvs", true);
        card->Show("NewCanvs", isNew);
    };
    card->run(Sequence::create({Delay::create(NamedAfter), Call::create(bind(card, showName))}));
    auto* light = m_stage->Find<D_Image>("Light");
    if (!light->getOpacity())
        light->run(Sequence::create({Delay::create(NamedAfter / 2), FadeIn::create(0.4f)}));
    card->Find<D_Image>("NewCanvs.Img")->SetImage(GetHeroFlagResource(kind->Quality));
    card->Find<D_Label>("NewCanvs.Label")->SetTextId(TextNewHero);
    card->Find("SoulStoneCanvs")->setVisible(hero.chips > 0);
    card->Find<D_Label>("SoulStoneCanvs.Label")->SetText(timesText(hero.chips));
    m_effects.add(StageLight + kind->Quality, card);
    if (kind->Quality == QualityPurple && !kind->UnFight) m_effects.add(StageGlitter, card);
    growIn(card->Find<D_Image>("HeroImg"), kind->Icon_a);
}

// A single hero appears in the middle. Several appear one after the other, the most precious one last.
void HeroRecruitResults::showOnStage(const std::vector<NewHero>& heroes) {
    const bool anyFights = std::ranges::any_of(heroes, [](const NewHero& hero) {
        const T_HeroInfo* kind = heroTables().GetHeroInfo(hero.kind);
        return kind && !kind->UnFight;
    });
    // The first guides lead to a porch without this button.
    const bool offersPorch =
        anyFights && !GetMainPlayer()->heroesAsItems && !isGuided() && Porches::haveRoom();
    constexpr float eachTakes = 0.9f;  // seconds between two heroes
    const size_t shown = std::min(heroes.size(), m_places.size());
    // The buttons appear once the last hero has his name.
    const float lastBegins = eachTakes * float(std::max<size_t>(shown, 1) - 1);
    const auto showBelow = [this, offersPorch] {
        m_stage->Show("RecruitCanvs", true);
        m_stage->Show("PorchCanvs", offersPorch);
    };
    m_stage->Show("RecruitCanvs", false);
    m_stage->run(
        Sequence::create({Delay::create(NamedAfter + lastBegins), Call::create(bind(m_stage, showBelow))}));
    if (heroes.size() == 1) return showHero(Middle, heroes[0]);

    std::vector<size_t> order(shown);  // the heroes' places, in the order in which they are filled
    std::iota(order.begin(), order.end(), 0);
    std::ranges::stable_sort(order, {}, [&](size_t place) {
        const T_HeroInfo* kind = shownHero(heroes[place].kind);
        return kind ? kind->Quality : 0;
    });
    for (size_t turn = 0; turn < order.size(); ++turn) {
        const size_t place = order[turn];
        const auto appear = [this, place, hero = heroes[place]] { showHero(place, hero); };
        m_places[place]->setVisible(true);
        m_places[place]->run(Sequence::create(
            {Delay::create(eachTakes * float(turn)), Call::create(bind(m_places[place], appear))}));
    }
}

// --- The board, which shows up to ten new heroes at once

D_Canvas* HeroRecruitResults::tile(int index) const {
    return m_tiles->Data(index / TilesPerColumn)
        ->Find<D_Canvas>("HeroCanvs_" + std::to_string(index % TilesPerColumn + 1));
}

void HeroRecruitResults::showOnBoard(const std::vector<NewHero>& heroes) {
    m_board->markAsNew();  // a tap that was meant for the last heroes must not call the next ones
    m_effects.add(BoardEffect, m_board);
    m_tiles->Build(BoardColumns);
    for (int i = 0; i < m_tiles->Count() * TilesPerColumn; ++i) {
        D_Canvas* tile = this->tile(i);
        const T_HeroInfo* kind = size_t(i) < heroes.size() ? shownHero(heroes[size_t(i)].kind) : nullptr;
        tile->setVisible(kind);
        if (!kind) continue;
        tile->setTag(kind->Id);
        tile->Find<D_Label>("LvlLabel")->SetTextId(uint32_t(kind->NameID));
        tile->Find<D_Image>("IconImg")->SetImage(kind->Icon_s);
        m_effects.add(TileLight + kind->Quality, tile);
        if (kind->Quality != QualityPurple) continue;
        m_effects.add(TileGlitter, tile);
        EffectPlayer2::GetInstance()->Play(tile->Find("IconImg"), JumpEffect, JumpSettings);
    }
}

// --- Effects

void HeroRecruitResults::stopEffects() {
    m_effects.stop();
    for (int i = 0; i < m_tiles->Count() * TilesPerColumn; ++i) {
        D_Control* picture = tile(i)->Find("IconImg");
        EffectPlayer2::GetInstance()->Stop(picture);
        picture->setScale(1);  // the effect may have stopped in the middle of a jump
    }
}
