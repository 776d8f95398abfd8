#include "Classes/UI/Flame/FlameHeroes.h"

#include <algorithm>

#include "Classes/Data/HeroTables.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Object/Hero.h"
#include "Classes/Logic/Player/Own.h"
#include "Classes/Platform/base/NumberTexts.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Flame/FlameFrame.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/base/FormatText.h"

namespace {

enum : uint32_t {
    TextChooseHero = 44024,
    TextGo = 44031,
    TextNobodyFree = 44046,
    TextTriesLeft = 992700,
    TextNobodyAway = 992702
};

constexpr const char *StealCanvas = "GrabCanvas", *StopCanvas = "DefendCanvas";

}  // namespace

void FlameHeroesPage::openToSteal(uint32_t guildId) {
    openFor(FlameGrab, {.canvas = StealCanvas,
                        .button = TextGo,
                        .tries = &Flame::grabs,
                        .request = [=] { RequestFlameGrabHero(guildId); },
                        .send = [=](uint32_t hero) { playerFlame->DoRequestFlameGrab(hero, guildId); }});
}

void FlameHeroesPage::openToStop(const FlameThief& thief) {
    showThief(thief);
    openFor(FlameDefend, {.canvas = StopCanvas,
                          .button = Texts::Attack,
                          .tries = &Flame::defences,
                          .request = RequestFlameDefendHero,
                          .send = [=](uint32_t hero) { playerFlame->DoFlameDefend(hero, thief); }});
}

void FlameHeroesPage::openFor(E_FlameFrameTab page, Errand errand) {
    m_errand = std::move(errand);
    m_travellers = {};
    m_frame->open(page);
}

void FlameHeroesPage::attach(FlameFrame* frame) {
    m_frame = frame;
    m_page = frame->get<D_Canvas>("InfoCanvas");
    m_heroes.attach(frame, {.list = "InfoCanvas.HeroListBox"});
    m_heroes.offer([](const Hero& hero) { return playerFlame->isFree(hero); });
    m_heroes.onTap([this](uint32_t hero) { choose(hero); });
    onTap(m_page->Find("CanvasBegin"), frame, [this] {
        if (m_chosen) m_errand.send(m_chosen);
    });
}

void FlameHeroesPage::setText() { m_page->SetText("GrabCanvas.LabelNobody.Label", TextNobodyAway); }

void FlameHeroesPage::open() {
    playerFlame->forgetFree();
    for (const char* canvas : {StealCanvas, StopCanvas}) m_page->Show(canvas, canvas == m_errand.canvas);
    m_page->SetText("CanvasBegin.Label", m_errand.button);
    m_heroes.open();
    choose(0);
    m_isKnown = false;
    for (const char* label : {"LabelTip", "NumLabel", "TimeLabel"}) m_page->SetText(label, "");
    m_errand.request();
}

void FlameHeroesPage::refresh() {
    if (!m_isKnown) return;
    const Flame::Tries& tries = (*playerFlame.*m_errand.tries)();
    m_page->SetText("NumLabel", engine::formatText(GetTextInfo(TextTriesLeft), tries.left));
    const bool hasAll = tries.left >= Flame::MostTries;
    m_page->SetText("TimeLabel", hasAll ? GetTextInfo(Texts::Rested) : FormateTimeTrim(tries.restoredIn()));
}

void FlameHeroesPage::update(int seconds) {
    moveTravellers(seconds);
    refresh();
}

// --- The heroes who can be sent

void FlameHeroesPage::freeHeroesCame() {
    m_isKnown = true;
    ReflashFlameFreeHero();
}

void FlameHeroesPage::ReflashFlameFreeHero() {
    if (!m_isKnown) return;
    m_heroes.open();
    const bool nobody = m_heroes.cells().empty();
    m_page->SetText("LabelTip", nobody ? TextNobodyFree : TextChooseHero);
    choose(m_heroes.cell(m_chosen) ? m_chosen : 0);
}

void FlameHeroesPage::choose(uint32_t id) {
    m_chosen = id;
    for (D_Canvas* cell : m_heroes.cells()) cell->Show("selectedImg", id && uint32_t(cell->getTag()) == id);
    m_page->Enable("CanvasBegin", id);
    const Hero* hero = id ? ownHero(id) : nullptr;
    auto* own = m_page->Find<D_Canvas>("DefendCanvas.HeroCanvsLeft");
    own->Show("HeroImg", hero);
    own->SetText("LvlLabel", hero ? levelTextApart(hero->GetLvl()) : "");
    own->SetText("UserNameLabel", hero ? ownName() : "");
    if (hero && hero->GetHeroInfo()) own->SetPicture("HeroImg", hero->GetHeroInfo()->Icon_s);
}

void FlameHeroesPage::showThief(const FlameThief& thief) {
    auto* other = m_page->Find<D_Canvas>("DefendCanvas.HeroCanvsRight");
    const T_HeroInfo* kind = heroTables().GetHeroInfo(thief.kind);
    if (kind) other->SetPicture("HeroImg", kind->Icon_s);
    other->SetText("LvlLabel", levelTextApart(thief.level));
    other->SetText("UserNameLabel", text(thief.player));
    other->SetText("ConsortiaNameLabel", text(thief.guild));
}

// --- The heroes on their way to another flame

void FlameHeroesPage::RespFlameGrabHero(const MSG_RESP_FLAME_GRAB_HERO& m) {
    m_travellers = m;
    showTravellers();
    freeHeroesCame();
}

void FlameHeroesPage::showTravellers() {
    std::vector<std::pair<const Hero*, FlameTraveller>> away;
    for (const FlameTraveller& traveller :
         Message::entries(m_travellers.travellers, m_travellers.travellerCount))
        if (const Hero* hero = ownHero(traveller.hero)) away.emplace_back(hero, traveller);
    auto* list = m_page->Find<D_ListBox>("GrabCanvas.GrabHeroListBox");
    if (list->Count() != int(away.size())) list->Build(int(away.size()));
    m_page->Show("GrabCanvas.LabelNobody", away.empty());
    for (int i = 0; i < list->Count(); ++i) {
        const auto& [hero, traveller] = away[size_t(i)];
        auto* row = list->Data(i)->Find<D_Canvas>("ItemCanvas");
        showWay(row, hero->GetHeroInfo(), traveller.travelled, traveller.total);
        row->SetText("TimeLabel", FormateTimeTrim(std::max(traveller.total - traveller.travelled, 0)));
    }
}

// Lets the player's heroes go on. If one of them gets home, the list is requested again.
void FlameHeroesPage::moveTravellers(int seconds) {
    bool hasArrived = false;
    const int count = std::min<int>(m_travellers.travellerCount, std::size(m_travellers.travellers));
    for (int i = 0; i < count; ++i) {
        FlameTraveller& hero = m_travellers.travellers[i];
        if (hero.travelled >= hero.total) continue;
        hero.travelled = std::min(hero.travelled + seconds, hero.total);
        hasArrived |= hero.travelled == hero.total;
    }
    showTravellers();
    if (hasArrived) m_errand.request();
}
