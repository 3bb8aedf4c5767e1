/*
 * Holds one XML database as text, which tests load directly or after conversion to a second form,
 * so that the same expectations can run against both. The definitions refer to one another by
 * name: fields reach unions, enums and other structs, typedefs lead to a type or to a further
 * typedef, and the record entries at the end name a struct or a plain typedef. Tests assert exact
 * offsets, sizes and counts taken from this text, so a change here has to be matched there.
 */
#include "Utilities/DataLibraryWrapper/demo_database.h"

// Several entries are edge cases that tests rely on. MODE_ON and MODE_ALSO share the value 3, the
// field nothing has zero elements and sits at the same offset as last, the typedef demo_rec names
// its own struct, and demo_pm_t reaches demo_pm by way of demo_pm2_t. Among the bit fields of cfg,
// bits 1 to 3 of byte 21 belong to no field, and outside needs 9 bits from byte 23, which ends at
// bit 23 * 8 + 9 = 193, past the 192 bits of demo_rec.
const std::string kDemoXml = R"(<?xml version="1.0"?>
<DB version="1.0">
 <Platform>
  <Information name="TARGET_SW_VERSION_FOR_TRAWLIX" value="SIM.V1 &amp; more"/>
  <Information name="@PROJECT_NAME@QBT" value="DEMO"/>
 </Platform>
 <Structs>
  <Struct name="demo_pm" size="8">
   <Field name="power" type="int" offset="0" size="4"/>
   <Field name="gain" type="short" offset="4" size="2" description="in dB"/></Struct>
  <Struct name="demo_rec" size="24">
   <Field name="body" type="union" type_name="demo_u" offset="0" size="8"/>
   <Field name="tab" type="short" array_sizes="2,3" offset="8" size="12"/>
   <Field name="mode" type="enum" type_name="demo_mode" offset="20" size="1"/>
   <Field name="cfg" type="unsigned char" type_name="kal_uint8" is_typedef="TRUE" offset="21" size="1">
    <NVRAM_Bit_Data byte_offset="21" name="sw" bit_count="1" bit_offset="0">
     <Value value="0" description="OFF"/><Value value="1" description="ON"/></NVRAM_Bit_Data>
    <NVRAM_Bit_Data byte_offset="21" name="lvl" bit_count="3" bit_offset="4" description="level"/>
    <NVRAM_Bit_Data byte_offset="22" name="next" bit_count="8" bit_offset="0"/>
    <NVRAM_Bit_Data byte_offset="23" name="outside" bit_count="9" bit_offset="0"/></Field>
   <Field name="flag" type="unsigned char" bit_count="1" offset="22" size="1"/></Struct>
  <Struct name="demo_list" size="72">
   <Field name="pm" type="struct" type_name="demo_pm_t" is_typedef="true" array_sizes="3" offset="0" size="24"/>
   <Field name="next" type="struct" type_name="demo_pm" pointer_count="1" offset="24" size="4"/>
   <Field name="ratio" type="double" offset="32" size="8"/>
   <Field name="ticks" type="unsigned long long" offset="40" size="8"/>
   <Field name="temperature" type="long long" offset="48" size="8"/>
   <Field name="modes" type="enum" type_name="demo_mode" array_sizes="4" offset="56" size="4"/>
   <Field name="mac" type="unsigned char" array_sizes="6" offset="60" size="6"/>
   <Field name="count" type="unsigned short" offset="66" size="2"/>
   <Field name="nothing" type="int" array_sizes="0" offset="68" size="0"/>
   <Field name="last" type="int" offset="68" size="4"/></Struct>
  <Struct name="peer_buff_struct" size="10"/>
 </Structs>
 <Unions><Union name="demo_u" size="8">
   <Field name="pm" type="struct" type_name="demo_pm" size="8" offset="4" description="ignored"/>
   <Field name="raw" type="unsigned char" array_sizes="8" size="8"/></Union></Unions>
 <Enums><Enum name="demo_mode" size="1">
   <Enumerator key="MODE_ON" value="3"/><Enumerator key="MODE_ALSO" value="3"/>
   <Enumerator key="MODE_OFF" value="-1"/></Enum>
  <Enum name="other_mode" size="4"><Enumerator key="MODE_ON" value="4"/></Enum></Enums>
 <Typedefs>
  <Typedef name="kal_uint8" size="1" defined_type="unsigned char"/>
  <Typedef name="demo_pm_t" size="8" defined_type="struct" defined_type_name="demo_pm2_t"/>
  <Typedef name="demo_pm2_t" size="8" defined_type="struct" defined_type_name="demo_pm"/>
  <Typedef name="demo_pm_p" size="4" defined_type="struct" defined_type_name="demo_pm" defined_pointer_count="1"/>
  <Typedef name="mode_t" size="1" defined_type="enum" defined_type_name="demo_mode"/>
  <Typedef name="demo_rec" size="24" defined_type="struct" defined_type_name="demo_rec"/>
 </Typedefs>
 <Union_Tags/>
 <NVRAM_LIDs>
  <NVRAM_LID name="NVRAM_EF_DEMO_LID" id="4660" record_count="2" version="70003" type_name="demo_rec" is_struct="true"/>
  <NVRAM_LID name="NVRAM_EF_RAW_LID" id="70000" record_count="16" type_name="kal_uint8" is_struct="True"/></NVRAM_LIDs>
</DB>
)";
