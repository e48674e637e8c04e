// What a stage tells the field.
#pragma once

struct FIELD {};
