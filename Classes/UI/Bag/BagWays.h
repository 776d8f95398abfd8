// Where things lead that aren't used in the bag itself: to the screen that takes them.
#pragma once

class FormBase;
struct T_ItemInfo;

void goWhereItemIsUsed(const T_ItemInfo& item, FormBase* bag);
