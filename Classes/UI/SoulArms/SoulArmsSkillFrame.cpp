/*
 * Shows either a catalogue of all skills, level by level, or the page on which the player draws
 * skills for his finished soul arms. `ShowType` sets the page, the soul arm and the payment before
 * the window opens, and `_initData` fills the page from them. `m_id` is the selection that both
 * pages and the requests share; 0 means none, which keeps the draw buttons off. The drawing
 * itself, and the lock that `_doClose` releases, are handled in SoulArmsSkillDraws.cpp, which
 * calls back into `_ShowSelSkillInfo` once a skill has been taken.
 */
#include "Classes/UI/SoulArms/SoulArmsSkillFrame.h"

#include <algorithm>

#include "Classes/Data/GearTables.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/SoulArms/Player_SoulArms.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Base/ListPosition.h"
#include "Classes/UI/Common/AlertFrame.h"
#include "Classes/UI/SoulArms/SoulArmsCards.h"
#include "Classes/UI/SoulArms/SoulArmsInfoFrame.h"
#include "Classes/Widgets/D_ListBox.h"

namespace {

constexpr int IconEffect = 94;
constexpr int TopLevel = 5;  // the highest level of each skill
enum : uint32_t {
    TextNow = 34299,
    TextNew = 34300,
    TextCatalogue = 117735,
    TextDraw = 117745,
    TextFamiliesWhoWearIt = 117749,
    TextNothingDrawn = 117754
};

// Skills are numbered type by type, from 1 on.
int typeOf(uint16_t skill) { return (skill - 1) / TopLevel + 1; }

// Relies on `owned()` listing only kinds for which `ownSoulArms` finds an entry, as the result is
// used without a test.
std::vector<const SoulArmsBaseInfo*> finished() {
    std::vector<const SoulArmsBaseInfo*> kinds = Player_SoulArms::Instance()->owned();
    std::erase_if(kinds, [](const SoulArmsBaseInfo* kind) { return !ownSoulArms(kind->ID)->advanced; });
    return kinds;
}

}  // namespace

void SoulArmsSkillFrame::_initUI() {
    FormBase::_initUI();
    find(m_skills, "CanvasSkilDesc.SkillListBox");
    find(m_own, "CanvasMain.LeftCanvs.SoulArmsListBox");
    onClick("BackImg", [this] {
        Close();
        // `kind()` still works after `Close`, because closing leaves `m_id` as it is. The player
        // returns to the soul arm he had selected.
        SoulArmsInfoFrame::Instance()->ShowSoulArmsInfo(kind());
    });
    // The level is held within 1 to `TopLevel`, so a tap at either end shows the same level again.
    onClick("CanvasSkilDesc.PreBtnCanvs", [this] { _ShowTip(m_type, std::max(m_level - 1, 1)); });
    onClick("CanvasSkilDesc.NextBtnCanvs", [this] { _ShowTip(m_type, std::min(m_level + 1, TopLevel)); });
    onClick("CanvasMain.SkillInfoCanvs.RefeshConfirm", [this] { refreshClick(); });
    onClick("CanvasMain.SkillInfoCanvs.RefreshOptionCanvs", [this] { optionClick(); });
    onClick("CanvasMain.SkillInfoCanvs.ChangeConfirm", [this] {
        // Without a drawn skill there is nothing to take, so the tap does nothing. The request
        // itself isn't sent from here, but after the question.
        if (candidate()) AlertFrame::Instance()->Show(AlertKeepSoulArmSkill, {m_id}, this);
    });
    m_tip.attach(this, "CanvasSoulArmsInfoTip", "TipShade");
    onClick(
        "CanvasSoulArmsInfoTip", [this] { m_tip.hide(); }, Silent);
    m_text.attach(get<D_Canvas>("CanvasSkilDesc"), {.label = "Label", .text = "ScrollLabContent"});
    auto* info = get<D_Canvas>("CanvasMain.SkillInfoCanvs.InfoCanvs");
    m_oldText.attach(info, {.label = "ContentLabel", .text = "ScrollLabOldContent"});
    m_newText.attach(info, {.label = "ContentChangeLabel",
                            .text = "ScrollLabChangeContent",
                            .up = "UpSignChangeImg",
                            .down = "DownSignChangeImg"});
}

void SoulArmsSkillFrame::_setText() {
    FormBase::_setText();
    const std::string page = "CanvasMain.SkillInfoCanvs.";
    const std::pair<std::string, uint32_t> texts[] = {
        {page + "InfoCanvs.TipLabel", TextNothingDrawn},
        {page + "ChangeConfirm.Label", Texts::Replace},
        {page + "RefeshConfirm.Label", Texts::Refresh},
        {page + "RefreshOptionCanvs.Label", Texts::Choose},
        {page + "TitleLabel", TextNow},
        {page + "TitleLabel1", TextNew},
        {"CanvasSkilDesc.PreBtnCanvs.Label", Texts::Previous},
        {"CanvasSkilDesc.NextBtnCanvs.Label", Texts::Next},
        {"CanvasSoulArmsInfoTip.HeroTipLabel", TextFamiliesWhoWearIt}};
    for (const auto& [label, text] : texts) setText(label, text);
}

const SoulArmsBaseInfo* SoulArmsSkillFrame::kind() const { return soulArmsKind(m_id); }

// Brings back the opening state of all questions: the first tap shows the payments, and polish and
// sparks are asked about anew.
void SoulArmsSkillFrame::InitFirstData() {
    m_option = SkillForCredits;
    m_optionsFirst = m_askPolish = true;
    m_askCredits = m_warnFull = {};
}

// Without a finished soul arm nothing can be drawn for, so the catalogue opens, at the soul arm
// selected last. Otherwise the first finished one is selected.
void SoulArmsSkillFrame::Show() {
    const std::vector<const SoulArmsBaseInfo*> kinds = finished();
    if (kinds.empty())
        ShowType(Catalogue, kind());
    else
        ShowType(Draws, kinds.front());
}

// The fields come before `openOrUpdate`, since filling the window reads them. The payment is
// chosen anew each time, so an earlier choice doesn't outlast this call.
void SoulArmsSkillFrame::ShowType(bool catalogue, const SoulArmsBaseInfo* kind) {
    m_catalogue = catalogue;
    m_id = kind ? kind->ID : 0;
    chooseOption();
    openOrUpdate();
}

void SoulArmsSkillFrame::_initData() {
    FormBase::_initData();
    // Both effects hang on controls of a page that may now be hidden or rebuilt.
    m_icon.stop();
    m_drawn.stop();
    SetTitle(GetTextInfo(m_catalogue ? TextCatalogue : TextDraw));
    show("CanvasMain", !m_catalogue);
    show("CanvasSkilDesc", m_catalogue);
    m_tip.hide();
    if (m_catalogue) return _initSoulArmsSkill();
    const std::vector<const SoulArmsBaseInfo*> kinds = finished();
    // The selected soul arm may be missing from the list, for instance because it isn't finished.
    // Then the first one takes its place, or 0 if there is none.
    if (!std::ranges::count(kinds, kind())) m_id = kinds.empty() ? 0 : kinds.front()->ID;
    _initSoulArmsInfo();
    _initSoulArmsChangeInfo();
}

void SoulArmsSkillFrame::_doClose() {
    // An answer may still be on its way. Without this, the lock could stay taken and block draws
    // when the window is opened again.
    m_lock.release();
    m_icon.stop();
    m_drawn.stop();
    FormBase::_doClose();
}

// --- The catalogue

void SoulArmsSkillFrame::_initSoulArmsSkill() {
    std::vector<int> types;
    // Tries every number, so gaps between the types do no harm; a type counts if it has a level 1.
    // The counter is an `int` because a `uint8_t` would go from 255 back to 0 and the loop
    // wouldn't end.
    for (int type = 1; type <= UINT8_MAX; ++type)
        if (soulArmsTables().GetSoulArmsSkillInfoByLvl(type, 1)) types.push_back(type);
    m_skills->Build(int(types.size()));
    for (int i = 0; i < m_skills->Count(); ++i) {
        const int type = types[size_t(i)];
        auto* cell = m_skills->Data(i)->Find<D_Canvas>("ItemCanvs");
        // `_ShowTip` finds the cell by this tag. With types 1, 2 and 4, type 4 is in cell 2, so
        // the position can't stand for the type.
        cell->setTag(type);
        cell->SetPicture("IconImg0", soulArmsTables().GetSoulArmsSkillInfoByLvl(type, 1)->Image);
        cell->RemoveAllEvent();
        onTap(cell, this, [this, type] { _ShowTip(type, 1); });
    }
    if (types.empty()) return;
    const SoulArmsInfoNode* own = ownSoulArms(m_id);
    const SoulArmsSkillInfo* skill = own ? soulArmsSkill(own->skill) : nullptr;
    // Opens at the skill of the selected soul arm: skill 12 gives (12 - 1) / 5 + 1, type 3, with
    // the level from its row. Without such a skill it opens at level 1 of the first type.
    _ShowTip(skill ? typeOf(own->skill) : types.front(), skill ? skill->Lvl : 1);
}

// Remembers type and level, from which the two arrow buttons work out their next call.
void SoulArmsSkillFrame::_ShowTip(int type, int level) {
    m_type = type;
    m_level = level;
    for (int i = 0; i < m_skills->Count(); ++i) {
        auto* cell = m_skills->Data(i)->Find<D_Canvas>("ItemCanvs");
        if (cell->getTag() != type) continue;
        m_icon.play(IconEffect, cell->Find("IconImg0"));
        constexpr bool animated = true;
        scrollTo(m_skills, i, animated);
    }
    const SoulArmsSkillInfo* row = soulArmsTables().GetSoulArmsSkillInfoByLvl(type, level);
    if (!row) return;
    setText("CanvasSkilDesc.NameLabel", uint32_t(row->NameId));
    setText("CanvasSkilDesc.LvlLabel", levelTextApart(row->Lvl));
    m_text.SetText(GetTextInfo(uint32_t(row->TextId)));
    // At level 1 only the next level can be reached, at level 5 only the previous one.
    enable("CanvasSkilDesc.PreBtnCanvs", level > 1);
    enable("CanvasSkilDesc.NextBtnCanvs", level < TopLevel);
}

// --- Finished soul arms

void SoulArmsSkillFrame::_initSoulArmsInfo() {
    const std::vector<const SoulArmsBaseInfo*> kinds = finished();
    buildInPlace(m_own, int(kinds.size()));
    for (int i = 0; i < m_own->Count(); ++i) {
        const SoulArmsBaseInfo& kind = *kinds[size_t(i)];
        auto* cell = m_own->Data(i)->Find<D_Canvas>("ItemCanvs");
        cell->setTag(kind.ID);
        showSoulArms(cell, kind);
        cell->SetText("TitleLabel", uint32_t(kind.NameId));
        // The cell and its help picture have separate handlers, so both are cleared before new
        // ones are added. Otherwise a cell that is used again would react several times to one
        // tap.
        cell->RemoveAllEvent();
        cell->Find("SkillHelpImg")->RemoveAllEvent();
        onTap(cell, this, [this, id = kind.ID] { select(id); });
        // `kind` refers to the table's row, not to an element of the local list, so the handler
        // may keep the reference after `kinds` is gone.
        onTap(cell->Find("SkillHelpImg"), this, [this, &kind] { explain(kind); });
    }
    // Comes after the loop, because the mark is set by the tags given there.
    select(m_id);
}

// Leaves the drawn skill alone, as it doesn't depend on the soul arm; only the mark and the
// present skill change.
void SoulArmsSkillFrame::select(uint16_t id) {
    m_id = id;
    m_tip.hide();
    for (int i = 0; i < m_own->Count(); ++i) {
        auto* cell = m_own->Data(i)->Find<D_Canvas>("ItemCanvs");
        cell->Show("SelImg", cell->getTag() == id);
    }
    _ShowSelSkillInfo();
}

void SoulArmsSkillFrame::explain(const SoulArmsBaseInfo& kind) {
    D_Canvas* tip = m_tip.canvas();
    tip->SetText("NameLabel", uint32_t(kind.NameId));
    ShowHeroGray(tip->Find<D_Canvas>("HeroCanvs"), kind);
    m_tip.show();
}

// Called after a selection and after a drawn skill was taken, as both change the present skill. A
// soul arm without a skill, or no soul arm, passes null.
void SoulArmsSkillFrame::_ShowSelSkillInfo() {
    const SoulArmsInfoNode* own = ownSoulArms(m_id);
    m_oldText.SetText(showSoulArmsSkill(get<D_Canvas>("CanvasMain.SkillInfoCanvs.InfoCanvs"),
                                        own ? soulArmsSkill(own->skill) : nullptr));
}
