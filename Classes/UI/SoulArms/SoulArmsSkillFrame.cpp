#include "Classes/UI/SoulArms/SoulArmsSkillFrame.h"

#include <algorithm>

#include "Classes/Data/GearTables.h"
#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/ItemTables.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/Bag/FunctionHelp.h"
#include "Classes/Logic/Bag/ItemUse.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Player/Player_Res.h"
#include "Classes/Logic/SoulArms/Player_SoulArms.h"
#include "Classes/Net/NetCenter/SoulArmsMessages.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Base/Colors.h"
#include "Classes/UI/Base/ListPosition.h"
#include "Classes/UI/Common/AlertFrame.h"
#include "Classes/UI/Heroes/RefreshOptionFrame.h"
#include "Classes/UI/Shop/PayAlertFrame.h"
#include "Classes/UI/SoulArms/SoulArmsCards.h"
#include "Classes/UI/SoulArms/SoulArmsInfoFrame.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/actions/Actions.h"
#include "engine/base/FormatText.h"

using namespace engine;

namespace {

// `GoodLevel`: before a drawn skill of this level or a higher one is replaced, the player is asked.
constexpr int IconEffect = 94, DrawnEffect = 10, TopLevel = 5, GoodLevel = 4;
constexpr float ReadSeconds = 2;
enum : uint32_t {
    TextNow = 34299,
    TextNew = 34300,
    TextCatalogue = 117735,
    TextDraw = 117745,
    TextFamiliesWhoWearIt = 117749,
    TextNothingDrawn = 117754
};

bool canUse(uint16_t item) { return playerItemUse->CanUseItem(item) > 0; }
uint16_t itemOf(int option) { return option == SkillForPolish ? FinePolish : OldPolish; }
int price() { return soulArmsTables().soulArmsRules().Cash; }
// Skills are numbered type by type, from 1 on.
int typeOf(uint16_t skill) { return (skill - 1) / TopLevel + 1; }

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
        SoulArmsInfoFrame::Instance()->ShowSoulArmsInfo(kind());
    });
    onClick("CanvasSkilDesc.PreBtnCanvs", [this] { _ShowTip(m_type, std::max(m_level - 1, 1)); });
    onClick("CanvasSkilDesc.NextBtnCanvs", [this] { _ShowTip(m_type, std::min(m_level + 1, TopLevel)); });
    onClick("CanvasMain.SkillInfoCanvs.RefeshConfirm", [this] { refreshClick(); });
    onClick("CanvasMain.SkillInfoCanvs.RefreshOptionCanvs", [this] { optionClick(); });
    onClick("CanvasMain.SkillInfoCanvs.ChangeConfirm", [this] {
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
const SoulArmsSkillInfo* SoulArmsSkillFrame::candidate() const {
    return soulArmsSkill(player().soulArms.candidate);
}

void SoulArmsSkillFrame::InitFirstData() {
    m_option = SkillForCredits;
    m_optionsFirst = m_askPolish = true;
    m_askCredits = m_warnFull = {};
}

void SoulArmsSkillFrame::Show() {
    const std::vector<const SoulArmsBaseInfo*> kinds = finished();
    ShowType(kinds.empty(), kinds.empty() ? kind() : kinds.front());
}

void SoulArmsSkillFrame::ShowType(bool catalogue, const SoulArmsBaseInfo* kind) {
    m_catalogue = catalogue;
    m_id = kind ? kind->ID : 0;
    m_option = canUse(FinePolish) ? SkillForPolish : SkillForCredits;
    openOrUpdate();
}

void SoulArmsSkillFrame::_initData() {
    FormBase::_initData();
    m_icon.stop();
    m_drawn.stop();
    SetTitle(GetTextInfo(m_catalogue ? TextCatalogue : TextDraw));
    show("CanvasMain", !m_catalogue);
    show("CanvasSkilDesc", m_catalogue);
    m_tip.hide();
    if (m_catalogue) return _initSoulArmsSkill();
    const std::vector<const SoulArmsBaseInfo*> kinds = finished();
    if (!std::ranges::count(kinds, kind())) m_id = kinds.empty() ? 0 : kinds.front()->ID;
    _initSoulArmsInfo();
    _initSoulArmsChangeInfo();
}

void SoulArmsSkillFrame::_doClose() {
    m_lock.release();
    m_icon.stop();
    m_drawn.stop();
    FormBase::_doClose();
}

// --- All skills

void SoulArmsSkillFrame::_initSoulArmsSkill() {
    std::vector<int> types;
    for (int type = 1; type <= UINT8_MAX; ++type)
        if (soulArmsTables().GetSoulArmsSkillInfoByLvl(type, 1)) types.push_back(type);
    m_skills->Build(int(types.size()));
    for (int i = 0; i < m_skills->Count(); ++i) {
        auto* cell = m_skills->Data(i)->Find<D_Canvas>("ItemCanvs");
        cell->setTag(types[size_t(i)]);
        cell->SetPicture("IconImg0", soulArmsTables().GetSoulArmsSkillInfoByLvl(types[size_t(i)], 1)->Image);
        cell->RemoveAllEvent();
        onTap(cell, this, [this, type = types[size_t(i)]] { _ShowTip(type, 1); });
    }
    if (types.empty()) return;
    const SoulArmsInfoNode* own = ownSoulArms(m_id);
    const SoulArmsSkillInfo* skill = own ? soulArmsSkill(own->skill) : nullptr;
    _ShowTip(skill ? typeOf(own->skill) : types.front(), skill ? skill->Lvl : 1);
}

void SoulArmsSkillFrame::_ShowTip(int type, int level) {
    m_type = type;
    m_level = level;
    for (int i = 0; i < m_skills->Count(); ++i) {
        auto* cell = m_skills->Data(i)->Find<D_Canvas>("ItemCanvs");
        if (cell->getTag() != type) continue;
        m_icon.play(IconEffect, cell->Find("IconImg0"));
        scrollTo(m_skills, i, true);
    }
    const SoulArmsSkillInfo* row = soulArmsTables().GetSoulArmsSkillInfoByLvl(type, level);
    if (!row) return;
    setText("CanvasSkilDesc.NameLabel", uint32_t(row->NameId));
    setText("CanvasSkilDesc.LvlLabel", levelTextApart(row->Lvl));
    m_text.SetText(GetTextInfo(uint32_t(row->TextId)));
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
        cell->RemoveAllEvent();
        cell->Find("SkillHelpImg")->RemoveAllEvent();
        onTap(cell, this, [this, id = kind.ID] { select(id); });
        onTap(cell->Find("SkillHelpImg"), this, [this, &kind] { explain(kind); });
    }
    select(m_id);
}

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

void SoulArmsSkillFrame::_ShowSelSkillInfo() {
    const SoulArmsInfoNode* own = ownSoulArms(m_id);
    m_oldText.SetText(showSoulArmsSkill(get<D_Canvas>("CanvasMain.SkillInfoCanvs.InfoCanvs"),
                                        own ? soulArmsSkill(own->skill) : nullptr));
}

// --- The drawn skill

void SoulArmsSkillFrame::_initSoulArmsChangeInfo() {
    auto* info = get<D_Canvas>("CanvasMain.SkillInfoCanvs.InfoCanvs");
    const SoulArmsSkillInfo* skill = candidate();
    for (const char* part : {"IconChangeImg", "LvlChangeLabel", "NameChangeLabel"}) info->Show(part, skill);
    info->Show("TipLabel", !skill);
    info->SetPicture("IconChangeImg", skill ? skill->Image : "");
    info->SetText("LvlChangeLabel", skill ? formatText("%d/%d", int(skill->Lvl), int(skill->MaxLvl)) : "");
    info->SetText("NameChangeLabel", skill ? GetTextInfo(uint32_t(skill->NameId)) : "");
    m_newText.SetText(skill ? GetTextInfo(uint32_t(skill->TextId)) : "");
    enable("CanvasMain.SkillInfoCanvs.ChangeConfirm", skill && m_id && !m_lock.isTaken());
    // After a good skill no other can be drawn for two seconds, so that the player reads it first.
    const bool good = skill && skill->Lvl >= GoodLevel;
    info->stopActions();
    SetRefreshEnable(!good);
    if (good)
        info->run(Sequence::create(
            {Delay::create(ReadSeconds), Call::create(bind(this, [this] { SetRefreshEnable(true); }))}));
    UpdateRefreshBtn();
}

void SoulArmsSkillFrame::SetRefreshEnable(bool on) {
    enable("CanvasMain.SkillInfoCanvs.RefeshConfirm", on && m_id && !m_lock.isTaken());
}

// --- Drawing

void SoulArmsSkillFrame::SetRefreshOption(int option) {
    m_option = option;
    UpdateRefreshBtn();
}

// Updates the button that draws. If the chosen polish is used up, chooses the next kind of payment.
void SoulArmsSkillFrame::UpdateRefreshBtn() {
    if (!IsShow() || m_catalogue) return;
    if (m_option == SkillForOldPolish && !canUse(OldPolish)) m_option = SkillForPolish, m_askPolish = true;
    if (m_option == SkillForPolish && !canUse(FinePolish)) m_option = SkillForCredits, m_askCredits = {};
    auto* button = get<D_Canvas>("CanvasMain.SkillInfoCanvs.RefeshConfirm");
    const bool sparks = m_option == SkillForCredits;
    button->Show("ProduceImage", sparks);
    button->Show("ItemImg", !sparks);
    auto* number = button->Find<D_Label>("NumLabel");
    number->SetText(sparks ? std::to_string(price())
                           : formatText("1/%d", CItemMgr::Instance()->GetItemNumByID(itemOf(m_option))));
    number->SetColor(sparks && player().GetCredit() < price() ? Red : White);
    if (const T_ItemInfo* item = sparks ? nullptr : itemTables().GetItemDBInfo(itemOf(m_option)))
        button->SetPicture("ItemImg", item->IconPath);
}

void SoulArmsSkillFrame::optionClick() {
    m_optionsFirst = false;
    RefreshOptionFrame::Instance()->Show({{{.price = price()}, {.item = FinePolish}, {.item = OldPolish}}},
                                         m_option, [this](int option) { SetRefreshOption(option); });
}

SoulArmsSkillFrame::REFRESH_COST SoulArmsSkillFrame::costOfOption() const {
    switch (E_RefreshSoulArmsSkillOption(m_option)) {
        case SkillForCredits: return m_askCredits.asks ? AskCredits : Credits;
        case SkillForPolish: return m_askPolish ? AskPolish : Polish;
        case SkillForOldPolish: return AskOldPolish;
    }
    return AskOldPolish;
}

void SoulArmsSkillFrame::refreshClick() {
    if (m_optionsFirst) return optionClick();
    const REFRESH_COST cost = costOfOption();
    if (!candidate() || candidate()->Lvl < GoodLevel) return DoReqRefreshSkill(cost);
    AlertFrame::Instance()->Show(
        IsPlayerResFull(Resource::Receipts, 0) ? AlertDrawnSkillGoodFull : AlertDrawnSkillGood, {cost}, this);
}

void SoulArmsSkillFrame::DoReqRefreshSkill(int cost) {
    if (!m_id || m_lock.isTaken()) return;
    const int target = m_id;
    const auto use = [&](uint16_t item, bool asks) {
        if (!canUse(item)) return;
        if (asks) return FunctionHelp::WantToDo(HelpUseItem, {target, item}, this);
        FunctionHelp::useAtOnce(item, nullptr, target);
    };
    switch (REFRESH_COST(cost)) {
        case AskPolish: m_askPolish = false; return use(FinePolish, true);
        case Polish: return use(FinePolish, false);
        case AskOldPolish: return use(OldPolish, true);
        case AskCredits:
        case Credits: break;
    }
    if (player().GetCredit() < price()) return say(Texts::NeedSparks);
    const bool full = IsPlayerResFull(Resource::Receipts, 0), warns = full && m_warnFull.asks;
    if (warns || (!full && cost == AskCredits))
        return PayAlertFrame::Instance()->DoPay(PayCredits, price(),
                                                full ? PaySoulArmSkillFull : PaySoulArmSkill, {target}, this);
    RequestResetSkill(target, DrawSoulArmsSkill);
    PayAlertFrame::StatisticPayCredit(PaySoulArmSkill, price());
}

void SoulArmsSkillFrame::Confirmed(int id, bool full, bool dontAskAgain) {
    (full ? m_warnFull : m_askCredits).answered(dontAskAgain);
    RequestResetSkill(id, DrawSoulArmsSkill);
}

void SoulArmsSkillFrame::RequestResetSkill(int id, int step) {
    if (step == TakeSoulArmsSkill && !candidate()) return;
    const bool sent = m_lock.ask([=] { return RequestSoulArmsResetSkill(id, step); });
    if (sent && step == DrawSoulArmsSkill) m_drawn.stop();
}

void SoulArmsSkillFrame::RespSoulArmsResetSkill(bool done, bool taken) {
    m_lock.release();
    if (!done || !IsShow() || m_catalogue) return;
    if (taken)
        _ShowSelSkillInfo();
    else
        m_drawn.play(DrawnEffect, get("CanvasMain.SkillInfoCanvs.InfoCanvs.IconChangeImg"));
    _initSoulArmsChangeInfo();
}
