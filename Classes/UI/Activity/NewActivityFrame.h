// Announcements of the maker's event service: a list of current events, and the chosen one, which can have
// a button for its page or the shop.
#pragma once

#include <span>
#include <string>
#include <vector>

#include "Classes/UI/Base/FormBase.h"

class D_ListBox;
struct T_ActivityButton;
struct T_ActivityContent;
struct T_ActivityIcon;
struct T_ActivityInfoEx;

class NewActivityFrame : public FormBase {
public:
    NewActivityFrame() : FormBase("NewActivity.xml") {}
    static NewActivityFrame* Instance() { return single<NewActivityFrame>(); }

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;

private:
    void _selItem(int32_t activity);  // shows an announcement, by its index in StaticDB
    void _onClick();                  // opens the shop, or the announcement's page

    D_ListBox* m_list = nullptr;
    int32_t m_activity = -1;  // the chosen announcement; -1: none
};

// Longer announcements, with paragraphs, pictures and several buttons.
class NewActivityExFrame : public FormBase {
public:
    NewActivityExFrame() : FormBase("NewActivityEx.xml") {}
    static NewActivityExFrame* Instance() { return single<NewActivityExFrame>(); }

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;

private:
    void _selItem(int32_t activity);  // as in `NewActivityFrame`
    void addBlock(const T_ActivityContent& block);
    void addRow(const std::string& text, std::span<const T_ActivityIcon> icons);
    void showButtons(const T_ActivityInfoEx& info);
    void _onClick(const T_ActivityButton& button);  // opens what the button is for

    D_ListBox *m_list = nullptr, *m_blocks = nullptr;  // the announcements, and the text of the chosen one
    std::vector<D_Control*> m_buttons;                 // reused for every announcement
    int32_t m_activity = -1;
};
