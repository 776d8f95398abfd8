// As if the player had tapped a control: the lists around it see the finger, too.
#pragma once

class D_Control;

void tapOn(D_Control* control);
