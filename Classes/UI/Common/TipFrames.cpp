#include "Classes/UI/Common/TipFrames.h"

#include "Classes/Data/HeroTables.h"
#include "Classes/Data/ItemTables.h"
#include "Classes/Data/MagicTables.h"
#include "Classes/Data/SkillTables.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Player/Player_Res.h"
#include "Classes/Logic/Town/Spells.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Base/Faces.h"
#include "Classes/UI/Base/Layers.h"
#include "Classes/UI/Base/PlaceBehind.h"
#include "Classes/UI/Base/Places.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_UI.h"
#include "engine/base/FormatText.h"

using namespace engine;

namespace {

enum : uint32_t {
    TextAboutPet = 34758,
    TextKeepsake = 36545,
    TextItem = 36546,
    TextKeepsakeOf = 41298,
    TextKeepsakesCallHero = 42226,
    TextSkills = 117735
};

constexpr int aboveWindows = 103;  // Z order
constexpr uint8_t cardGroundOpacity = 100;

// --- Distances, in units of layouts
constexpr float numberGap = 10;                          // between "You have" and the number
constexpr float beforeName = 70, framedBeforeName = 80;  // distance from the beginning of an icon to the name
constexpr float frameMargin = 10;  // distance between the beginnings of a frame and its icon

std::string unlessZero(int number) { return number ? std::to_string(number) : ""; }

}  // namespace

// --- The common base

TipBase::TipBase(std::string layoutFile) : BaseFrame(std::move(layoutFile)) { m_bCenter = m_bMutex = true; }

void TipBase::_initUI() {
    BaseFrame::_initUI();
    if (m_pFrame) m_pFrame->SetEvtPriority(AboveScreens);
    find(m_ground, "ImgBkg");
    m_ground->SetReleaseTexture(false);
    onClick(m_ground, &TipBase::_closeClick, Silent);
    find(m_tipLabel, "TipLabel");
}

void TipBase::_setText() {
    BaseFrame::_setText();
    m_tipLabel->SetTextId(Texts::TapOutside);
}

// --- Title and text

void TipInfoPopFrame::_initUI() {
    TipBase::_initUI();
    find(m_pages[TipTitleAndText], "CanvasInfo.PageContainer.Page1");
    find(m_pages[TipText], "CanvasInfo.PageContainer.Page2");
}

void TipInfoPopFrame::Show(TipInfoType type, const std::string& title, const std::string& text,
                           BaseFrame* anchor) {
    if (!anchor) return;
    anchor->SetPopFrame(this);
    BaseFrame::Show();
    for (D_Canvas* page : m_pages) page->setVisible(false);
    D_Canvas* page = m_pages[type];
    page->setVisible(true);
    if (type == TipTitleAndText) page->Find<D_Label>("TitleLabel")->SetText(title);
    page->Find<D_Label>("ContentLabel")->SetText(text);

    // The hint is directly below the page.
    const float bottom = positionAt(m_tipLabel, page->toWorld({0, 0})).y;
    m_tipLabel->setPositionY(bottom - float(m_tipLabel->Height()));
}

// --- Cards

void TipPopFrame::_initUI() {
    TipBase::_initUI();
    find(m_title, "CanvasMain.TitleLabel");
    find(m_info, "CanvasMain.CanvasInfo");
    find(m_heroSoul, "CanvasMain.CanvasHeroSoul");
    find(m_pet, "CanvasMain.CanvasPet");
    find(m_hero, "CanvasMain.CanvasHero");
    for (D_Canvas* card : {m_heroSoul, m_pet})
        card->Find<D_Image>("ContentBkg")->setOpacity(cardGroundOpacity);
    m_skill.attach(m_hero, {.label = "SkillLabel",
                            .text = "ScrollLabComment",
                            .up = "SkillUpSignImg",
                            .down = "SkillDownSignImg"});
}

void TipPopFrame::_setText() {
    TipBase::_setText();
    for (D_Canvas* card : {m_heroSoul, m_pet}) {
        auto *sum = card->Find<D_Label>("SumLabel"), *number = card->Find<D_Label>("NumLabel");
        sum->SetTextId(Texts::YouHave);
        placeBehind(sum, number, numberGap);
    }
    m_heroSoul->Find<D_Label>("ContentLabel")->SetTextId(TextKeepsakesCallHero);
    m_pet->Find<D_Label>("ContentLabel")->SetTextId(TextAboutPet);
}

void TipPopFrame::Show(E_TipPopFrame kind, uint16_t id, uint16_t count) {
    m_kind = kind;
    m_id = id;
    m_count = count;
    BaseFrame::Show();
}

void TipPopFrame::Show(const std::string& title, const std::string& text) {
    Show(TipInfo, 0, 0);
    m_title->SetText(title);
    m_info->Find<D_Label>("ContentLabel")->SetText(text);
}

void TipPopFrame::_initData() {
    TipBase::_initData();
    D_Canvas* cards[] = {m_info, m_pet, m_heroSoul, m_hero};  // in the order of E_TipPopFrame
    static_assert(std::size(cards) == TipHero + 1);
    for (int kind = TipInfo; kind <= TipHero; ++kind) cards[kind]->setVisible(kind == m_kind);
    switch (m_kind) {
        case TipInfo: return;  // `Show` sets its texts
        case TipPet: return fillPet();
        case TipHeroChips: return fillHeroChips();
        case TipHero: return fillHero();
    }
}

void TipPopFrame::fillPet() {
    m_title->SetTextId(TextItem);
    const T_HeroInfo* pet = heroTables().GetHeroInfo(m_id);
    if (!pet) return;
    m_pet->Find<D_Image>("PetCanvas.bkg")
        ->SetImage(ImgFile, petPicture("ui/res/Pet/add_item_ico_%d.png", *pet));
    m_pet->Find<D_Image>("PetCanvas.ImgPetHead")->SetImage(ImgFile, pet->Icon_s);
    m_pet->Find<D_Label>("PetCanvas.GetNumLabel")->SetText(unlessZero(m_count));
    m_pet->Find<D_Label>("NameLabel")->SetTextId(pet->NameID);
    m_pet->Find<D_Label>("NumLabel")->SetText(std::to_string(GetMainPlayer()->GetPetNumber(m_id)));
}

void TipPopFrame::fillHeroChips() {
    m_title->SetTextId(TextKeepsake);
    const T_HeroInfo* hero = heroTables().GetHeroInfo(m_id);
    if (!hero) return;
    m_heroSoul->Find<D_Image>("HeroSoulCanvas.HeroImg")->SetImage(ImgFile, hero->Icon_s);
    m_heroSoul->Find<D_Label>("NameLabel")
        ->SetText(formatText(GetTextInfo(TextKeepsakeOf), GetTextInfo(hero->NameID)));
    m_heroSoul->Find<D_Label>("HeroSoulCanvas.GetNumLabel")->SetText(unlessZero(m_count));
    m_heroSoul->Find<D_Label>("NumLabel")->SetText(std::to_string(GetMainPlayer()->GetHeroManualChip(m_id)));
}

void TipPopFrame::fillHero() {
    m_title->SetTextId(TextSkills);
    const T_HeroInfo* hero = heroTables().GetHeroInfo(m_id);
    if (!hero) return;
    m_hero->Find<D_Image>("HeroCanvas.HeroImg")->SetImage(ImgFile, hero->Icon_s);
    m_hero->Find<D_Label>("HeroCanvas.StarNumLabel")->SetText(std::to_string(hero->Star));
    const T_SkillInfo* skill = skillTables().GetSkillInfo(hero->Skill1, 1);
    m_skill.SetText(skill ? GetTextInfo(skill->TextId) : "");
}

// --- Resources and spells

void ResTipInfoPopFrame::_initUI() {
    TipBase::_initUI();
    find(m_icon, "CanvasInfo.Img");
    find(m_frame, "CanvasInfo.ImgBg");
    find(m_name, "CanvasInfo.NameLabel");
    find(m_content, "CanvasInfo.ContentLabel");
}

void ResTipInfoPopFrame::fill(const Explanation& explanation) {
    m_pFrame->ZOrder(aboveWindows);  // over questions, too
    // Shows the background, which may have been faded or hidden.
    m_ground->stopActions();
    m_ground->setVisible(true);
    m_ground->setOpacity(255);
    m_name->SetText(explanation.name);
    m_content->SetText(explanation.text);
    m_frame->setVisible(explanation.isFramed);
    if (explanation.icon.empty()) {
        m_icon->ClearImage();
        return;
    }
    placeBefore(m_name, m_icon, explanation.isFramed ? framedBeforeName : beforeName);
    m_frame->setPositionX(m_icon->getPositionX() - uiScaled(frameMargin));
    m_icon->SetImage(ImgFile, explanation.icon);
}

void ResTipInfoPopFrame::Show(int resource) {
    BaseFrame::Show();
    const PlayerResInfo* info = itemTables().GetPlayerResInfo(uint8_t(resource));
    if (info)
        fill({.name = GetTextInfo(info->NameID), .text = GetTextInfo(info->Tip), .icon = info->Icon});
    else
        fill({});
}

void ResTipInfoPopFrame::ShowFor(const ScreenTarget& target) { Show(target.id); }

void ResTipInfoPopFrame::ShowPveMagicInfo(int spell) {
    BaseFrame::Show();
    const T_MagicInfo* info = magicTables().GetMagicInfo(spell);
    const T_MagicLvlInfo* level =
        magicTables().GetMagicLvlInfo(uint8_t(spell), uint8_t(playerSpells->GetMagicLevel(spell)));
    if (info && level)
        fill({.name = GetTextInfo(level->NameID),
              .text = GetTextInfo(level->TextId),
              .icon = info->ImageIcon,
              .isFramed = true});
    else
        fill({});
}
