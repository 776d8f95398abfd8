// What heroes have learned in a battle or a sweep: the panel that the report's portrait opens.
#include <algorithm>
#include <tuple>

#include "Classes/Data/StaticDB.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/UI/Battle/BattleReportFrame.h"
#include "Classes/UI/Common/MsgInfoFrame.h"
#include "Classes/UI/Heroes/HeroBars.h"
#include "Classes/UI/Heroes/HeroLists.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "Classes/Widgets/D_Progress.h"
#include "engine/base/FormatText.h"

using namespace engine;

namespace {

constexpr size_t InARow = 4;

bool isGrown(const Hero& hero) { return int(hero.GetLvl()) >= hero.GetHeroInfo()->MaxLvl; }

// The precious ones first, and among them whoever can rise now.
bool SortAddExpHero(const Hero* a, const Hero* b) {
    const auto rank = [](const Hero* hero) {
        const bool rises = hero->IsCanPromotion();
        return std::tuple(-int(hero->GetHeroInfo()->Quality), !rises, !rises && isGrown(*hero),
                          -int(hero->GetLvl()));
    };
    return rank(a) < rank(b);
}

}  // namespace

void BattleReportFrame::share(int experience) {
    m_shareExp = m_heroExp.empty() || experience <= 0 ? 0 : experience / int(m_heroExp.size());
}

std::vector<const Hero*> BattleReportFrame::learners() const {
    std::vector<const Hero*> heroes;
    for (auto [id, hero] : GetMainPlayer()->GetHeroList())
        if (m_heroExp.contains(hero->GetBaseID())) heroes.push_back(hero);
    return heroes;
}

// The portrait says whether somebody can rise; grey: nobody has learned anything.
void BattleReportFrame::SetImageHeroAddExp() {
    auto* button = optional<D_Image>("HeroAddExpBtnCanvs.ImageHeroAddExp");
    if (!button) return;
    const auto heroes = learners();
    const bool rises =
        std::any_of(heroes.begin(), heroes.end(), [](const Hero* hero) { return hero->IsCanPromotion(); });
    button->SetImage(rises ? "ui/res/BattleReport/HeroAddExpImg.png" : "icon/task/quest-zb.png");
    button->SetGray(m_heroExp.empty());
}

void BattleReportFrame::showHeroes() {
    constexpr uint32_t nobody = 1829;
    if (m_heroExp.empty()) return MsgInfoFrame::Instance()->ShowMsgWithTextID(nobody);
    for (const char* part : {"ShadeBgCanvs", "CanvasAddHeroExp"}) show(part, true);
    std::vector<const Hero*> heroes = learners();
    std::stable_sort(heroes.begin(), heroes.end(), SortAddExpHero);
    StopHeroEffect();
    m_heroes->RemoveAll();
    D_Canvas* row = nullptr;
    for (size_t i = 0; i < heroes.size(); ++i) {
        if (i % InARow == 0) {
            row = m_heroes->Append();
            for (size_t place = 0; row && place < InARow; ++place)
                row->Find(formatText("HeroCanvs%d", place))->setVisible(false);
        }
        if (row) ShowAddHeroExpInfo(*heroes[i], *row->Find<D_Canvas>(formatText("HeroCanvs%d", i % InARow)));
    }
}

void BattleReportFrame::ShowAddHeroExpInfo(const Hero& hero, D_Canvas& canvas) {
    const T_HeroInfo& kind = *hero.GetHeroInfo();
    canvas.setVisible(true);
    SetHeroBkgByHero(canvas.Find<D_Image>("ImgBkg"), &hero);
    canvas.Find<D_Image>("HeroImg")->SetImage(kind.Icon_s);
    canvas.Find<D_Label>("LvlLabel")->SetText(formatText("Lv%d", hero.GetLvl()));
    const int gain = m_heroExp.at(hero.GetBaseID());
    // Who can learn no more as he is has had his share all the same.
    const bool full = hero.IsCanPromotion() || isGrown(hero);
    canvas.Find<D_Label>("AddLabel")->SetText(formatText("+%d", full ? std::max(gain, m_shareExp) : gain));

    const TopLevelInfo* peak = hero.IsCanPeakLevel() && hero.GetTopLevel()
                                   ? StaticDB::Instance()->GetTopLevelInfoByLvl(hero.GetTopLevel())
                                   : nullptr;
    auto* stars = canvas.Find<D_Canvas>("StarCanvs");
    stars->Find<D_Label>("StarNumLabel")->SetText(peak ? peak->ShowLv : std::to_string(kind.Star));
    stars->Find("StarImg")->setVisible(!peak);
    stars->Find("TopLevelImg")->setVisible(peak);
    stars->Find<D_Image>("AwakeImg")->SetImage(GetHeroAwakeResources(kind.Awake));
    stars->Find("AwakeImg")->setVisible(!peak && kind.Awake);
    if (hero.IsCanPromotion())
        for (int glow : {17, 18}) m_heroEffects.add(glow, stars->Find("StarImg"));

    const HeroBar bar = HeroExpBar(hero.GetBaseID(), int(hero.GetLvl()), hero.GetExp());
    auto* progress = canvas.Find<D_Progress>("ProgressExp");
    progress->SetMaximum(bar.maximum);
    progress->SetContentValue(bar.value);
    canvas.Find<D_Label>("ExpNumLabel")->SetText(bar.text());
}

void BattleReportFrame::StopHeroEffect() { m_heroEffects.stop(); }

void BattleReportFrame::_FrameClick(D_Control*) {
    StopHeroEffect();
    for (const char* part : {"CanvasAddHeroExp", "ShadeBgCanvs"}) show(part, false);
}
