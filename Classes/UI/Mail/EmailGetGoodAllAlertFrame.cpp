#include "Classes/UI/Mail/EmailGetGoodAllAlertFrame.h"

#include "Classes/Data/StaticDB.h"
#include "Classes/UI/Heroes/HeroLists.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/base/FormatText.h"

using engine::formatText;

namespace {

constexpr int AboveOtherWindows = 101;
constexpr int Columns = 5;

// Empty for what has no picture.
std::string resourceIcon(int type) {
    if (type < 1 || type == MailReward::Item || type > 10) return {};
    // The series of pictures leaves out the things, up to the ninth.
    return formatText("ui/res/giftbag/type_%d.png", type >= 6 && type <= 8 ? type - 1 : type);
}

void setImage(D_Image* image, const std::string& file) {
    if (file.empty())
        image->ClearImage();
    else
        image->SetImage(file);
}

void fillHero(const MailReward& reward, D_Canvas* cell, const T_HeroInfo& hero) {
    if (reward.type == MailReward::Pet) {
        cell->Find<D_Image>("PetCanvas.Img")->SetImage(hero.Icon_s);
        return cell->Find<D_Image>("PetCanvas.Bkg")->SetImage("ui/res/Pet/add_item_ico_1.png");
    }
    const bool awakened = reward.type == MailReward::AwakenedHero;
    auto* canvas = cell->Find<D_Canvas>("HeroCanvas");
    canvas->setVisible(true);
    canvas->Find("IconSoul")->setVisible(!awakened);
    canvas->Find<D_Image>("HeroImg")->SetImage(hero.Icon_s);
    for (const char* mark : {"CareerImg", "AwakeImg", "StarImg"}) canvas->Find(mark)->setVisible(awakened);
    canvas->Find<D_Image>("CareerImg")->ClearImage();
    setImage(canvas->Find<D_Image>("AwakeImg"), awakened ? GetHeroAwakeResources(hero.Awake) : "");
    canvas->Find<D_Label>("StarNum")->SetText(awakened ? "1" : "");
    SetHeroBkg(canvas->Find<D_Image>("ImgBkg"), awakened ? &hero : nullptr);
}

void fillItem(const MailReward& reward, D_Canvas* cell) {
    constexpr int inscriptions = 3, runes = 5;
    const T_ItemInfo* item = StaticDB::Instance()->GetItemDBInfo(reward.id);
    if (!item) return;
    const bool isRune = item->GroupType == runes;
    if (item->GroupType != inscriptions && !isRune) {
        cell->Find("Icon")->setVisible(true);
        return cell->Find<D_Image>("Icon")->SetImage(item->IconPath);
    }
    auto* canvas = cell->Find<D_Canvas>("PosyCanvas");
    canvas->setVisible(true);
    canvas->Find("RunesBkg")->setVisible(isRune);
    canvas->Find("PosImg")->setVisible(!isRune);
    const T_EquipmentLvlInfo* gear = StaticDB::Instance()->GetConsumeItemInfo(reward.id);
    if (!gear) return;
    canvas->Find<D_Image>("PosyIcon")->SetImage(formatText("icon/Posy/%d.png", gear->Icon));
    canvas->Find<D_Label>("LvlLabel")->SetText(std::to_string(gear->Lvl));
    if (!isRune)
        canvas->Find<D_Image>("PosImg")->SetImage(formatText("ui/res/hero/posy_pos_%d.png", gear->Position));
}

}  // namespace

void EmailGetGoodAllAlertFrame::_initUI() {
    FormBase::_initUI();
    if (m_pFrame) m_pFrame->ZOrder(AboveOtherWindows);
    find(m_rewards, "CanvasMain.RewardListBox");
    onClick("CanvasMain.SubMitCanvas", &EmailGetGoodAllAlertFrame::_closeClickEvt);
}

void EmailGetGoodAllAlertFrame::_setText() {
    constexpr uint32_t textOk = 1, textUnpacked = 34915;
    FormBase::_setText();
    SetTitle(GetTextInfo(textUnpacked));
    D_Label* ok = nullptr;
    find(ok, "CanvasMain.SubMitCanvas.Label");
    ok->SetTextId(textOk);
}

void EmailGetGoodAllAlertFrame::_initData() {
    FormBase::_initData();
    m_rewards->RemoveAll();
}

void EmailGetGoodAllAlertFrame::_closeClickEvt(D_Control* control) { FormBase::_closeClickEvt(control); }

void EmailGetGoodAllAlertFrame::InitItem(const std::vector<MailReward>& rewards) {
    Show();
    if (!layout()) return;
    m_rewards->RemoveAll();
    for (size_t first = 0; first < rewards.size(); first += Columns) {
        D_Canvas* row = m_rewards->Append();
        for (size_t column = 0; row && column < Columns; ++column) {
            auto* cell = row->Find<D_Canvas>(formatText("ListRow.CanvasItem_%d", int(column + 1)));
            cell->setVisible(first + column < rewards.size());
            if (first + column < rewards.size()) _bindItem(rewards[first + column], cell);
        }
    }
}

void EmailGetGoodAllAlertFrame::_bindItem(const MailReward& reward, D_Canvas* cell) {
    cell->Find<D_Label>("Num")->SetText(formatText("x%d", reward.count));
    cell->Find("PetCanvas")->setVisible(reward.type == MailReward::Pet);
    for (const char* other : {"PosyCanvas", "HeroCanvas", "Icon"}) cell->Find(other)->setVisible(false);
    switch (reward.type) {
        case MailReward::HeroSoul:
        case MailReward::AwakenedHero:
        case MailReward::Pet:
            if (const T_HeroInfo* hero = StaticDB::Instance()->GetHeroInfo(reward.id))
                fillHero(reward, cell, *hero);
            return;
        case MailReward::Item: return fillItem(reward, cell);
        default:
            cell->Find("Icon")->setVisible(true);
            setImage(cell->Find<D_Image>("Icon"), resourceIcon(reward.type));
    }
}
