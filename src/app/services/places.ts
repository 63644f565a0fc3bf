const splitNames = (names: string) => names.split(', ');

// Don't change the spelling of these names, because saved addresses contain them.

/** Regions by country. An empty string means that the country has no regions. */
export const regionsByCountry: Record<string, readonly string[] | '' | undefined> = {
  India: splitNames(
    'Andhra Pradesh, Arunachal Pradesh, Assam, Bihar, Chhattisgarh, Goa, Gujarat, Haryana, Himachal Pradesh, ' +
      'Jammu and Kashmir, Jharkhand, Karnataka, Kerala, Madhya Pradesh, Maharashtra, Manipur, Meghalaya, Mizoram, ' +
      'Nagaland, Odisha, Punjab, Rajasthan, Sikkim, Tamil Nadu, Telangana, Tripura, Uttarakhand, Uttar Pradesh, ' +
      'West Bengal, Andaman and Nicobar Islands, Chandigarh, Dadra and Nagar Haveli, Daman and Diu, Delhi, ' +
      'Lakshadweep, Puducherry',
  ),
  China: ['Shenzhen'],
  'Saudi Arabia': splitNames(
    'Abhā, Abqaiq, Al-Baḥah, Al-Dammām, Al-Hufūf, Al-Jawf, Al-Kharj, AlKhubar, AlQaṭīf, AlṬaif, Arar, Buraydah, ' +
      'Dhahran, Ḥāil, Jiddah, Jīzān, KhamīsMushayt, King Khalīd Military City, Mecca, Medina, Najrān, RasTanura, ' +
      'Riyadh, Sakākā, Tabūk, Yanbu',
  ),
  Malaysia: splitNames(
    'Johor, Kedah, Kelantan, Melaka, Negeri Sembilan, Pahang, Perak, Perlis, Pulau Pinang, Sabah, Sarawak, ' +
      'Selangor, Terengganu, W.P. Kuala Lumpur, W.P. Labuan, W.P. Putrajaya',
  ),
  Singapore: '',
};

export const citiesByRegion: Record<string, readonly string[] | undefined> = {
  'Andhra Pradesh': splitNames(
    'Adoni, Amaravati, Anantapur, Bhimavaram, Chittoor, Eluru, Guntakal, Guntur, Hindupur, Kadapa, Kakinada, ' +
      'Kurnool, Machilipatnam, Madanapalle, Nandyal, Narasaraopet, Nellore, Ongole, Proddatur, Rajahmundry, ' +
      'Srikakulam, Tadepalligudem, Tenali, Tirupati, Vijayawada, Visakhapatnam, Vizianagaram',
  ),
  'Arunachal Pradesh': splitNames(
    'Aalo, Bomdila, Itanagar, Naharlagun, Namsai, Pasighat, Roing, Tawang, Tezu, Yingkiong, Ziro',
  ),
  Assam: splitNames(
    'Barpeta, Bongaigaon, Dhubri, Dibrugarh, Diphu, Goalpara, Golaghat, Guwahati, Jorhat, Karimganj, Lakhimpur, ' +
      'Nagaon, Nalbari, Sivasagar, Silchar, Tezpur, Tinsukia',
  ),
  Bihar: splitNames(
    'Arrah, Aurangabad, Begusarai, Bettiah, Bhagalpur, Bihar Sharif, Buxar, Chhapra, Darbhanga, Gaya, Hajipur, ' +
      'Jamalpur, Katihar, Kishanganj, Motihari, Munger, Muzaffarpur, Patna, Purnia, Saharsa, Samastipur, Sasaram, ' +
      'Sitamarhi, Siwan',
  ),
  Chhattisgarh: splitNames(
    'Ambikapur, Bhilai, Bilaspur, Dhamtari, Durg, Jagdalpur, Korba, Mahasamund, Raigarh, Raipur, Rajnandgaon',
  ),
  Goa: splitNames(
    'Bicholim, Canacona, Curchorem, Mapusa, Margao, Mormugao, Panaji, Pernem, Ponda, Valpoi, Vasco da Gama',
  ),
  Gujarat: splitNames(
    'Ahmedabad, Amreli, Anand, Ankleshwar, Bharuch, Bhavnagar, Bhuj, Gandhidham, Gandhinagar, Godhra, Jamnagar, ' +
      'Junagadh, Mehsana, Morbi, Nadiad, Navsari, Palanpur, Patan, Porbandar, Rajkot, Surat, Surendranagar, ' +
      'Vadodara, Valsad, Vapi, Veraval',
  ),
  Haryana: splitNames(
    'Ambala, Bahadurgarh, Bhiwani, Faridabad, Gurugram, Hisar, Jind, Kaithal, Karnal, Kurukshetra, Palwal, ' +
      'Panchkula, Panipat, Rewari, Rohtak, Sirsa, Sonipat, Yamunanagar',
  ),
  'Himachal Pradesh': splitNames(
    'Baddi, Bilaspur, Chamba, Dharamshala, Hamirpur, Kangra, Kullu, Manali, Mandi, Nahan, Palampur, ' +
      'Paonta Sahib, Shimla, Solan, Una',
  ),
  'Jammu and Kashmir': splitNames(
    'Anantnag, Bandipora, Baramulla, Budgam, Doda, Jammu, Kargil, Kathua, Kupwara, Leh, Poonch, Pulwama, Rajouri, ' +
      'Samba, Sopore, Srinagar, Udhampur',
  ),
  Jharkhand: splitNames(
    'Bokaro, Chaibasa, Deoghar, Dhanbad, Dumka, Giridih, Hazaribagh, Jamshedpur, Medininagar, Phusro, Ramgarh, ' +
      'Ranchi, Sahibganj',
  ),
  Karnataka: splitNames(
    'Bagalkot, Ballari, Belagavi, Bengaluru, Bidar, Chikkamagaluru, Chitradurga, Davanagere, Dharwad, Gadag, ' +
      'Hassan, Hosapete, Hubballi, Kalaburagi, Karwar, Kolar, Madikeri, Mandya, Mangaluru, Mysuru, Raichur, ' +
      'Ramanagara, Shivamogga, Tumakuru, Udupi, Vijayapura, Yadgir',
  ),
  Kerala: splitNames(
    'Alappuzha, Aluva, Kalpetta, Kannur, Kasaragod, Kayamkulam, Kochi, Kollam, Kottayam, Kozhikode, Malappuram, ' +
      'Ottapalam, Palakkad, Pathanamthitta, Ponnani, Thalassery, Thiruvananthapuram, Thodupuzha, Thrissur, Tirur',
  ),
  'Madhya Pradesh': splitNames(
    'Bhind, Bhopal, Burhanpur, Chhatarpur, Chhindwara, Damoh, Dewas, Guna, Gwalior, Hoshangabad, Indore, Itarsi, ' +
      'Jabalpur, Katni, Khandwa, Khargone, Mandsaur, Morena, Neemuch, Ratlam, Rewa, Sagar, Satna, Sehore, Seoni, ' +
      'Shivpuri, Singrauli, Ujjain, Vidisha',
  ),
  Maharashtra: splitNames(
    'Ahmednagar, Akola, Amravati, Aurangabad, Beed, Bhiwandi, Chandrapur, Dhule, Gondia, Ichalkaranji, Jalgaon, ' +
      'Jalna, Kalyan, Kolhapur, Latur, Malegaon, Mumbai, Nagpur, Nanded, Nashik, Navi Mumbai, Osmanabad, Panvel, ' +
      'Parbhani, Pimpri-Chinchwad, Pune, Ratnagiri, Sangli, Satara, Solapur, Thane, Vasai-Virar, Wardha, Yavatmal',
  ),
  Manipur: splitNames('Bishnupur, Chandel, Churachandpur, Imphal, Jiribam, Kakching, Moreh, Senapati, Thoubal, Ukhrul'),
  Meghalaya: splitNames('Baghmara, Cherrapunji, Jowai, Mairang, Nongpoh, Nongstoin, Shillong, Tura, Williamnagar'),
  Mizoram: splitNames('Aizawl, Champhai, Kolasib, Lawngtlai, Lunglei, Mamit, Saiha, Serchhip'),
  Nagaland: splitNames('Chumoukedima, Dimapur, Kiphire, Kohima, Mokokchung, Mon, Phek, Tuensang, Wokha, Zunheboto'),
  Odisha: splitNames(
    'Angul, Balangir, Balasore, Baripada, Berhampur, Bhadrak, Bhawanipatna, Bhubaneswar, Cuttack, Dhenkanal, ' +
      'Jeypore, Jharsuguda, Kendujhar, Paradip, Puri, Rayagada, Rourkela, Sambalpur',
  ),
  Punjab: splitNames(
    'Abohar, Amritsar, Barnala, Batala, Bathinda, Faridkot, Fazilka, Firozpur, Gurdaspur, Hoshiarpur, Jalandhar, ' +
      'Kapurthala, Khanna, Ludhiana, Malerkotla, Mansa, Moga, Mohali, Muktsar, Pathankot, Patiala, Phagwara, ' +
      'Rupnagar, Sangrur, Tarn Taran',
  ),
  Rajasthan: splitNames(
    'Ajmer, Alwar, Banswara, Baran, Barmer, Beawar, Bharatpur, Bhilwara, Bhiwadi, Bikaner, Bundi, Chittorgarh, ' +
      'Churu, Dausa, Hanumangarh, Jaipur, Jaisalmer, Jhunjhunu, Jodhpur, Kishangarh, Kota, Nagaur, Pali, Sikar, ' +
      'Sri Ganganagar, Tonk, Udaipur',
  ),
  Sikkim: splitNames('Gangtok, Geyzing, Jorethang, Mangan, Namchi, Rangpo, Singtam'),
  'Tamil Nadu': splitNames(
    'Ambur, Arakkonam, Chengalpattu, Chennai, Coimbatore, Cuddalore, Dharmapuri, Dindigul, Erode, Hosur, ' +
      'Kanchipuram, Karaikudi, Karur, Krishnagiri, Kumbakonam, Madurai, Nagapattinam, Nagercoil, Namakkal, Ooty, ' +
      'Perambalur, Pollachi, Pudukkottai, Rajapalayam, Ramanathapuram, Salem, Sivakasi, Tenkasi, Thanjavur, ' +
      'Theni, Thoothukudi, Tiruchirappalli, Tirunelveli, Tiruppur, Tiruvallur, Tiruvannamalai, Tiruvarur, ' +
      'Vellore, Viluppuram, Virudhunagar',
  ),
  Telangana: splitNames(
    'Adilabad, Hyderabad, Jagtial, Kamareddy, Karimnagar, Khammam, Kothagudem, Mahbubnagar, Mancherial, Miryalaguda, ' +
      'Nalgonda, Nizamabad, Ramagundam, Sangareddy, Secunderabad, Siddipet, Suryapet, Vikarabad, Warangal',
  ),
  Tripura: splitNames('Agartala, Ambassa, Belonia, Dharmanagar, Kailashahar, Khowai, Sabroom, Udaipur'),
  Uttarakhand: splitNames(
    'Almora, Dehradun, Haldwani, Haridwar, Kashipur, Kotdwar, Mussoorie, Nainital, Pithoragarh, Rishikesh, Roorkee, ' +
      'Rudrapur',
  ),
  'Uttar Pradesh': splitNames(
    'Agra, Aligarh, Amroha, Ayodhya, Azamgarh, Bahraich, Ballia, Banda, Bareilly, Basti, Bulandshahr, Deoria, ' +
      'Etawah, Firozabad, Ghaziabad, Ghazipur, Gonda, Gorakhpur, Greater Noida, Hapur, Hardoi, Jaunpur, Jhansi, ' +
      'Kanpur, Lakhimpur Kheri, Lucknow, Mathura, Mau, Meerut, Mirzapur, Moradabad, Muzaffarnagar, Noida, ' +
      'Prayagraj, Raebareli, Rampur, Saharanpur, Sambhal, Shahjahanpur, Sitapur, Sultanpur, Unnao, Varanasi',
  ),
  'West Bengal': splitNames(
    'Asansol, Baharampur, Balurghat, Bankura, Bardhaman, Barasat, Cooch Behar, Darjeeling, Durgapur, Haldia, Howrah, ' +
      'Jalpaiguri, Kalyani, Kharagpur, Kolkata, Krishnanagar, Malda, Medinipur, Purulia, Raiganj, Siliguri',
  ),
  'Andaman and Nicobar Islands': splitNames('Diglipur, Mayabunder, Port Blair, Rangat'),
  Chandigarh: ['Chandigarh'],
  'Dadra and Nagar Haveli': splitNames('Amli, Khanvel, Naroli, Silvassa'),
  'Daman and Diu': splitNames('Daman, Diu'),
  Delhi: splitNames('Delhi, New Delhi'),
  Lakshadweep: splitNames('Agatti, Amini, Andrott, Kavaratti, Minicoy'),
  Puducherry: splitNames('Karaikal, Mahe, Puducherry, Yanam'),

  Shenzhen: ['Shenzhen'],

  Abhā: splitNames('Abhā, Ahad Rafidah, Rijal Alma, Sarat Abidah, Tanumah'),
  Abqaiq: splitNames('Abqaiq, Ain Dar'),
  'Al-Baḥah': splitNames('Al-Baḥah, Al-Aqiq, Al-Makhwah, Al-Mandaq, Baljurashi, Qilwah'),
  'Al-Dammām': splitNames('Al-Dammām, Al-Jubail, Al-Nuayriyah, Qaryat al-Ulya'),
  'Al-Hufūf': splitNames('Al-Hufūf, Al-Mubarraz, Al-Umran, Al-Uyun'),
  'Al-Jawf': splitNames('Al-Qurayyat, Dumat al-Jandal, Sakākā, Tabarjal'),
  'Al-Kharj': splitNames('Al-Kharj, Al-Dilam, Al-Hariq, Hotat Bani Tamim'),
  AlKhubar: splitNames('AlKhubar, Al-Thuqbah'),
  AlQaṭīf: splitNames('AlQaṭīf, Al-Awamiyah, Safwa, Sayhat, Tarout'),
  AlṬaif: splitNames('AlṬaif, Al-Hawiyah, Al-Khurmah, Ranyah, Turubah'),
  Arar: splitNames('Arar, Rafha, Turaif'),
  Buraydah: splitNames('Buraydah, Al-Bukayriyah, Al-Mithnab, Al-Rass, Unaizah'),
  Dhahran: ['Dhahran'],
  Ḥāil: splitNames('Ḥāil, Al-Ghazalah, Al-Shinan, Baqaa'),
  Jiddah: splitNames('Jiddah, Dhahban, Rabigh, Thuwal'),
  Jīzān: splitNames('Jīzān, Abu Arish, Baish, Sabya, Samtah'),
  KhamīsMushayt: splitNames('KhamīsMushayt, Bisha, Tathlith'),
  'King Khalīd Military City': splitNames('King Khalīd Military City, Al-Qaisumah, Hafar al-Batin'),
  Mecca: splitNames('Mecca, Al-Jumum, Al-Lith, Al-Qunfudhah, Khulais'),
  Medina: splitNames('Medina, Al-Ula, Badr, Khaybar, Mahd al-Dhahab'),
  Najrān: splitNames('Najrān, Hubuna, Sharurah'),
  RasTanura: splitNames('RasTanura, Rahima'),
  Riyadh: splitNames(
    'Riyadh, Afif, Al-Dawadmi, Al-Diriyah, Al-Majmaah, Al-Muzahmiyah, Al-Quwayiyah, Al-Zulfi, Shaqra, ' +
      'Wadi al-Dawasir',
  ),
  Sakākā: splitNames('Sakākā, Qara'),
  Tabūk: splitNames('Tabūk, Al-Wajh, Duba, Haql, Tayma, Umluj'),
  Yanbu: splitNames('Yanbu, Yanbu al-Nakhal'),

  Johor: splitNames(
    'Batu Pahat, Iskandar Puteri, Johor Bahru, Kluang, Kota Tinggi, Kulai, Mersing, Muar, Pasir Gudang, Pontian, ' +
      'Segamat, Tangkak',
  ),
  Kedah: splitNames('Alor Setar, Baling, Jitra, Kuah, Kulim, Sungai Petani, Yan'),
  Kelantan: splitNames('Gua Musang, Kota Bharu, Kuala Krai, Machang, Pasir Mas, Pasir Puteh, Tanah Merah, Tumpat'),
  Melaka: splitNames('Alor Gajah, Ayer Keroh, Jasin, Masjid Tanah, Melaka'),
  'Negeri Sembilan': splitNames('Bahau, Kuala Pilah, Nilai, Port Dickson, Rembau, Seremban, Tampin'),
  Pahang: splitNames('Bentong, Jerantut, Kuala Lipis, Kuantan, Mentakab, Pekan, Raub, Tanah Rata, Temerloh'),
  Perak: splitNames(
    'Batu Gajah, Gerik, Ipoh, Kampar, Kuala Kangsar, Lumut, Parit Buntar, Sitiawan, Taiping, Teluk Intan',
  ),
  Perlis: splitNames('Arau, Kangar, Kuala Perlis, Padang Besar'),
  'Pulau Pinang': splitNames(
    'Balik Pulau, Bayan Lepas, Bukit Mertajam, Butterworth, George Town, Nibong Tebal, Seberang Jaya',
  ),
  Sabah: splitNames('Beaufort, Keningau, Kota Kinabalu, Kudat, Lahad Datu, Papar, Ranau, Sandakan, Semporna, Tawau'),
  Sarawak: splitNames('Bintulu, Kapit, Kuching, Limbang, Miri, Mukah, Sarikei, Sibu, Sri Aman'),
  Selangor: splitNames(
    'Ampang, Cyberjaya, Kajang, Klang, Kuala Selangor, Petaling Jaya, Puchong, Rawang, Sepang, Shah Alam, ' +
      'Subang Jaya',
  ),
  Terengganu: splitNames('Besut, Chukai, Dungun, Kerteh, Kuala Terengganu, Marang'),
  'W.P. Kuala Lumpur': ['Kuala Lumpur'],
  'W.P. Labuan': ['Labuan'],
  'W.P. Putrajaya': ['Putrajaya'],
};
