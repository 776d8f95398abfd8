#include "Classes/UI/Battle/HeroGains.h"

#include <algorithm>
#include <tuple>

#include "Classes/Data/HeroTables.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Logic/Object/Hero.h"
#include "Classes/Logic/Player/Own.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/UI/Base/BaseFrame.h"
#include "Classes/UI/Heroes/HeroBars.h"
#include "Classes/UI/Heroes/HeroLists.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "Classes/Widgets/D_Progress.h"
#include "Classes/Widgets/D_UI.h"
#include "engine/base/FormatText.h"

using namespace engine;

namespace {

constexpr size_t InARow = 4;
std::string cellPath(size_t place) { return formatText("HeroCanvs%d", place); }

bool isGrown(const Hero& hero) { return int(hero.GetLvl()) >= hero.GetHeroInfo()->MaxLvl; }

// Sorts heroes by quality. Among those of one quality, heroes who can be promoted now are first, and fully
// grown ones last.
bool SortAddExpHero(const Hero* a, const Hero* b) {
    const auto rank = [](const Hero* hero) {
        const bool rises = hero->IsCanPromotion();
        return std::tuple(-int(hero->GetHeroInfo()->Quality), !rises, !rises && isGrown(*hero),
                          -int(hero->GetLvl()));
    };
    return rank(a) < rank(b);
}

}  // namespace

void HeroGains::attach(BaseFrame* frame, Controls controls) {
    m_frame = frame;
    m_controls = std::move(controls);
    m_list = frame->get<D_ListBox>(m_controls.list);
    onTap(frame->get(m_controls.button), frame, [this] { open(); });
    onTap(
        frame->get(m_controls.shade), frame, [this] { close(); }, Silent);
    close();
}

std::vector<const Hero*> HeroGains::learners() const {
    std::vector<const Hero*> heroes;
    for (auto [id, gain] : m_gains)
        if (const Hero* hero = ownHero(id)) heroes.push_back(hero);
    return heroes;
}

// The picture is grey if no hero has gained experience.
void HeroGains::show(int experience, int bonus) {
    const int withBonus = int(float(experience) * (1 + float(bonus) / 100));
    m_share = m_gains.empty() || withBonus <= 0 ? 0 : withBonus / int(m_gains.size());
    const bool rises =
        std::ranges::any_of(learners(), [](const Hero* hero) { return hero->IsCanPromotion(); });
    auto* picture = m_frame->get<D_Image>(m_controls.picture);
    picture->SetImage(rises ? "ui/res/BattleReport/HeroAddExpImg.png" : "icon/task/quest-zb.png");
    picture->SetGray(m_gains.empty());
}

void HeroGains::arrangeExits(const std::vector<const char*>& exits) {
    constexpr uint32_t TextHeroes = 990104;
    constexpr float gap = 24;
    D_Control* button = m_frame->get(m_controls.button);
    m_frame->get<D_Label>(m_controls.button + ".Label")->SetTextId(TextHeroes);
    std::vector<D_Control*> row{button};
    for (const char* exit : exits) row.push_back(m_frame->get(exit));
    std::erase_if(row, [](const D_Control* control) { return !control->isVisible(); });
    float width = uiScaled(gap) * float(row.size() - 1);
    for (const D_Control* control : row) width += control->getContentSize().width;
    float x = (m_frame->layout()->GetRoot()->getContentSize().width - width) / 2;
    for (D_Control* control : row) {
        control->setPositionX(x);
        x += control->getContentSize().width + uiScaled(gap);
    }
}

void HeroGains::close() {
    m_glow.stop();
    for (const std::string& part : {m_controls.panel, m_controls.shade})
        m_frame->get(part)->setVisible(false);
}

void HeroGains::open() {
    constexpr uint32_t TextNobody = 1829;
    if (m_gains.empty()) return say(TextNobody);
    for (const std::string& part : {m_controls.shade, m_controls.panel}) m_frame->get(part)->setVisible(true);
    std::vector<const Hero*> heroes = learners();
    std::stable_sort(heroes.begin(), heroes.end(), SortAddExpHero);
    m_glow.stop();
    m_list->RemoveAll();
    D_Canvas* row = nullptr;
    for (size_t i = 0; i < heroes.size(); ++i) {
        if (i % InARow == 0) {
            row = m_list->Append();
            for (size_t place = 0; row && place < InARow; ++place) row->Show(cellPath(place), false);
        }
        if (row) fill(*heroes[i], *row->Find<D_Canvas>(cellPath(i % InARow)));
    }
}

void HeroGains::fill(const Hero& hero, D_Canvas& cell) {
    const T_HeroInfo& kind = *hero.GetHeroInfo();
    cell.setVisible(true);
    SetHeroBkgByHero(cell.Find<D_Image>("ImgBkg"), &hero);
    cell.Find<D_Image>("HeroImg")->SetImage(kind.Icon_s);
    cell.Find<D_Label>("LvlLabel")->SetText(levelText(hero.GetLvl()));
    const int gain = m_gains.at(uint32_t(hero.GetID()));
    // A hero who can't gain more at his present stage is shown with his whole share, even if he has gained
    // less.
    const bool canGainMore = !hero.IsCanPromotion() && !isGrown(hero);
    cell.Find<D_Label>("AddLabel")->SetText(formatText("+%d", canGainMore ? gain : std::max(gain, m_share)));

    auto* stars = cell.Find<D_Canvas>("StarCanvs");
    ShowHeroStars(stars, &hero);
    if (hero.IsCanPromotion()) glowForPromotion(m_glow, stars->Find("StarImg"));

    const HeroBar bar = HeroExpBar(hero.GetBaseID(), int(hero.GetLvl()), hero.GetExp());
    auto* progress = cell.Find<D_Progress>("ProgressExp");
    progress->SetMaximum(bar.maximum);
    progress->SetContentValue(bar.value);
    cell.Find<D_Label>("ExpNumLabel")->SetText(bar.text());
}
